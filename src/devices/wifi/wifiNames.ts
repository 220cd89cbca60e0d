export interface WifiNetwork {
  SSID: string;
  /** MHz. */
  frequency?: number;
}

/** Phones put quotes around the name, or tell none. */
export function normalizeSsid(text?: string | null): string {
  const trimmed = (text ?? '').trim();
  return /^"(.*)"$/.exec(trimmed)?.[1] ?? trimmed;
}

/** The phone is on no network that a device could join. */
export const isUnknownSsid = (ssid: string) =>
  !ssid || /unknown/i.test(ssid) || ssid === '0x' || /^\s*wifi\s*$/i.test(ssid);

const is24G = (frequency?: number) =>
  typeof frequency === 'number' && frequency >= 2000 && frequency < 3000;

/** A network that devices for 2.4 GHz can't join, as far as its name and frequency tell. */
export const isWifi5G = (network?: WifiNetwork) =>
  Boolean(network) && !is24G(network?.frequency) && /5g/i.test(network?.SSID ?? '');

export const collect24GSSIDs = (networks: readonly WifiNetwork[] = []) => [
  ...new Set(networks.flatMap(({ SSID, frequency }) => (SSID && is24G(frequency) ? SSID : []))),
];

/** One entry for each name, apart by whether the device can join it. */
export function splitWifiList(
  networks: readonly WifiNetwork[],
  only24G: boolean,
  known24G: Iterable<string> = [],
) {
  const known = new Set(known24G);
  const groups = new Map<string, WifiNetwork[]>();
  for (const network of networks) {
    const { SSID } = network;
    if (SSID) groups.set(SSID, [...(groups.get(SSID) ?? []), network]);
  }
  const available: WifiNetwork[] = [];
  const unavailable: WifiNetwork[] = [];
  for (const [ssid, [first, ...others]] of groups) {
    const joinable = only24G ? [first, ...others].find((one) => !isWifi5G(one)) : first;
    if (joinable) available.push(joinable);
    else (known.has(ssid) ? available : unavailable).push(first);
  }
  return { available, unavailable };
}
