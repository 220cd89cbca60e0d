/** What a browser would print the page with. A phone has no such keys. */
export const printKey = {
  subscribe(_handler: () => void): () => void {
    return () => undefined;
  },
};
