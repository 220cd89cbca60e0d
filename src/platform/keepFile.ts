import * as Sharing from 'expo-sharing';
import { fileOf } from './fileOf';

/** Hands a table or another file to the user, who says where it goes. */
export async function keepFile(address: string, name: string): Promise<void> {
  await Sharing.shareAsync(await fileOf(address, name));
}
