/** No phone asks before it ends an application. */
export const askBeforeUnload = (_isNeeded: () => boolean) => {};
