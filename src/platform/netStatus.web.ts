export const netStatus = {
  async isConnected(): Promise<boolean | undefined> {
    return globalThis.navigator?.onLine;
  },

  onReturn(callback: () => void): () => void {
    globalThis.addEventListener?.('online', callback);
    return () => globalThis.removeEventListener?.('online', callback);
  },
};
