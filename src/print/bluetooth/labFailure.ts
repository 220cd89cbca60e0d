/** Libraries say by a code what went wrong. */
export const failure = (code: string) => Object.assign(new Error(code), { code });
