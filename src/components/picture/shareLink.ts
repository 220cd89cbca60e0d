import { setStringAsync } from 'expo-clipboard';
import { t } from '../../core/i18n';
import { shareSheet } from '../../platform/shareSheet';
import { Toast } from '../popup/Toast';

/** Brings an address to others: by the system's sheet, or by the clipboard where there is none. */
export async function shareLink(link: { title: string; url: string }) {
  if (await shareSheet.isAvailable()) return shareSheet.shareText(link);
  await setStringAsync(link.url);
  Toast.success(t('copyLinkSuccess'));
}
