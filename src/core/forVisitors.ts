import { AppConfig } from './AppConfig';
import { stores } from './stores';

/** An address as others reach it: who works on the server's own computer has it under "localhost". */
export function forVisitors(address: string) {
  const { serverUrl } = AppConfig;
  const { visitorUrl } = stores.commonStore;
  const isOurs = visitorUrl && address.startsWith(`${serverUrl}/`);
  return isOurs ? visitorUrl + address.slice(serverUrl.length) : address;
}
