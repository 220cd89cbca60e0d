const turns = new Map<string, number>();
let last = 0;

/** Which of the pages in sight is at work: the one that was touched last, or opened since. */
export const pageTurns = {
  touch(pageKey: string) {
    last += 1;
    turns.set(pageKey, last);
  },

  /** A page that comes back keeps its turn, since nobody touched it. */
  of(pageKey: string): number {
    if (!turns.has(pageKey)) pageTurns.touch(pageKey);
    return turns.get(pageKey) ?? 0;
  },
};
