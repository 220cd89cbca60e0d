import { setStringAsync } from 'expo-clipboard';
import { forVisitors } from '../../core/forVisitors';
import { t } from '../../core/texts/i18n';
import { shareSheet } from '../../platform/shareSheet';
import { Toast } from '../popup/Toast';
import { opensHereOnly } from './opensHereOnly';
import { opensInShopOnly } from './opensInShopOnly';

const READING_SECONDS = 5;

/** Brings an address to others: by the system's sheet, or by the clipboard where there is none. */
export async function shareLink({ title, url }: { title: string; url: string }) {
  const address = forVisitors(url);
  const isForShop = opensInShopOnly(address);
  const isLimited = isForShop || opensHereOnly(address);
  if (isLimited) {
    Toast.show(t(isForShop ? 'linkOpensInShopOnly' : 'codeOpensHereOnly'), READING_SECONDS);
  }
  if (await shareSheet.isAvailable()) return shareSheet.shareText({ title, url: address });
  await setStringAsync(address);
  if (!isLimited) Toast.success(t('copyLinkSuccess'));
}
