export const netStatus = {
  async isConnected(): Promise<boolean | undefined> {
    return globalThis.navigator?.onLine;
  },
};
