import AsyncStorage from '@react-native-async-storage/async-storage';
import Storage from 'expo-sqlite/kv-store';

/**
 * Android's own store takes 6 MB in all, and gives back no text of more than 2 MB: the draft of a long
 * count would be gone. What earlier versions put there is still found.
 */
export const kvStore = {
  async get(key: string): Promise<string | undefined> {
    return (await Storage.getItem(key)) ?? (await AsyncStorage.getItem(key)) ?? undefined;
  },
  set: (key: string, text: string): Promise<void> => Storage.setItem(key, text),
  async remove(key: string) {
    await Promise.all([Storage.removeItem(key), AsyncStorage.removeItem(key)]);
  },
  async keys(): Promise<readonly string[]> {
    const keys = await Promise.all([Storage.getAllKeys(), AsyncStorage.getAllKeys()]);
    return [...new Set(keys.flat())];
  },
};
