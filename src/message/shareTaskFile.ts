import { shareLink } from '../components/picture/shareLink';
import { withLoading } from '../components/popup/withLoading';
import { LocalEventKeys, LocalSettings } from '../core/parameters/LocalSettings';
import { keepFile } from '../platform/keepFile';
import { ShareSvc } from '../platform/ShareSvc';

const isPaper = (address: string) => /\.pdf(\?|$)/i.test(address);

/** Hands on the file itself or its address, as the device's owner has chosen. */
export async function shareTaskFile(url: string, title: string) {
  const sharesFile = LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.SHARE_PDF_BY_LOCAL);
  if (sharesFile && !isPaper(url)) return withLoading(() => keepFile(url, title));
  if (!sharesFile) return shareLink({ title, url });
  return new Promise<void>((resolve, reject) => {
    ShareSvc.sharePdf(url, title, (isShared, error) =>
      isShared || !error ? resolve() : reject(error),
    );
  });
}
