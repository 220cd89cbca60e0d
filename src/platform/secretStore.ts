import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';

/** Small texts that nobody else on the device may read, such as a session or a password. */
export const secretStore = {
  async get(key: string): Promise<string | undefined> {
    return (await getItemAsync(key)) ?? undefined;
  },
  set: (key: string, text: string): Promise<void> => setItemAsync(key, text),
  remove: (key: string): Promise<void> => deleteItemAsync(key),
};
