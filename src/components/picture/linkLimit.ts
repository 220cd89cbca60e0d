import type { TextKey } from '../../core/texts/i18n';
import { opensHereOnly } from './opensHereOnly';

const OF_A_HOUSE =
  /^https?:\/\/(10\.|192\.168\.|172\.(1[6-9]|2\d|3[01])\.|169\.254\.|[\w-]+\.local\b)/;

/** Says who alone can open an address, where others get it and can't. */
export function linkLimit(address = ''): TextKey | undefined {
  if (opensHereOnly(address)) return 'codeOpensHereOnly';
  return OF_A_HOUSE.test(address) ? 'linkOpensInShopOnly' : undefined;
}
