/** Props of what is `aria-hidden`, so that Tab doesn't lead there either. */
export const outOfReach = (isSo: boolean): object => ({ inert: isSo });
