import { setStringAsync } from 'expo-clipboard';
import { forVisitors } from '../../core/forVisitors';
import { t } from '../../core/texts/i18n';
import { shareSheet } from '../../platform/shareSheet';
import { Toast } from '../popup/Toast';
import { linkLimit } from './linkLimit';

const READING_SECONDS = 5;

/** Brings an address to others: by the system's sheet, or by the clipboard where there is none. */
export async function shareLink({ title, url }: { title: string; url: string }) {
  const address = forVisitors(url);
  const limit = linkLimit(address);
  if (limit) Toast.show(t(limit), READING_SECONDS);
  if (await shareSheet.isAvailable()) return shareSheet.shareText({ title, url: address });
  await setStringAsync(address);
  if (!limit) Toast.success(t('copyLinkSuccess'));
}
