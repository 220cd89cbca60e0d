/** Props of a page that is in sight, but not in use: phones have no key that leads there. */
export const outOfReach = (_isSo: boolean): object => ({});
