/** The browser asks before it closes the page or loads it anew, while that would lose something. */
export function askBeforeUnload(isNeeded: () => boolean) {
  globalThis.addEventListener?.('beforeunload', (event) => {
    if (isNeeded()) event.preventDefault();
  });
}
