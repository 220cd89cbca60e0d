import NetInfo from '@react-native-community/netinfo';

export const netStatus = {
  /** Undefined when the device can't tell. */
  async isConnected(): Promise<boolean | undefined> {
    return (await NetInfo.fetch()).isConnected ?? undefined;
  },
};
