import NetInfo from '@react-native-community/netinfo';

export const netStatus = {
  /** Undefined when the device can't tell. */
  async isConnected(): Promise<boolean | undefined> {
    return (await NetInfo.fetch()).isConnected ?? undefined;
  },

  /** Calls back whenever a connection is there again; gives a function that stops it. */
  onReturn(callback: () => void): () => void {
    let wasConnected = true;
    return NetInfo.addEventListener(({ isConnected }) => {
      if (isConnected && !wasConnected) callback();
      wasConnected = isConnected !== false;
    });
  },
};
