/** Props of what is `aria-hidden`: phones have no key that leads there. */
export const outOfReach = (_isSo: boolean): object => ({});
