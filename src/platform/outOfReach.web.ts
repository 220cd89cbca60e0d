/** Props of a page that is in sight, but not in use: neither Tab nor Enter gets there. */
export const outOfReach = (isSo: boolean): object => ({ inert: isSo });
