/** A browser has no icon to press: a bookmark of "/?action=sale_bill" does the same. */
export const quickActions = {
  offer: async (_actions: object[]) => undefined,

  subscribe(listener: (type: string) => void): () => void {
    const url = new URL(globalThis.location.href);
    const type = url.searchParams.get('action');
    if (type) {
      // A reload must not open it once more.
      url.searchParams.delete('action');
      history.replaceState(history.state, '', url);
      listener(type);
    }
    return () => undefined;
  },
};
