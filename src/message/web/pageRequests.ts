/*
 * Carries out what a web page asks of the device: opening mini programs, saving pictures or a
 * video, telling the position, sharing a card. `useWebPage` parses the page's message, looks up
 * its `eventType` in `pageRequests` and calls the entry found there with the data, the page and
 * the type. Some outcomes return to the page through `page.reply`, others are shown to the user as
 * an alert or toast. The state shared with the hook is `page.isAlipaying`: set here before the
 * other application opens, cleared there on return.
 */
import { setStringAsync } from 'expo-clipboard';
import { requestPhotoLibraryPermission } from '../../components/picture/devicePermissions';
import { AppAlert } from '../../components/popup/AppAlert';
import { withMessenger } from '../../components/popup/openMiniProgram';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { AppConfig } from '../../core/AppConfig';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { album } from '../../platform/album';
import { device } from '../../platform/device';
import { LocationReader } from '../../platform/location';
import { openExternalLink } from '../../platform/openExternalLink';
import { ShareSvc } from '../../platform/ShareSvc';

/** What a page would like to have opened, kept or shared. */
interface PageWish {
  wxName?: string;
  path?: string;
  /**
   * A launch passes it on as it came, a share turns it into text; both use 0 when it is missing.
   */
  miniProgramType?: number | string;
  urls?: string[];
  url?: string;
  title?: string;
  desc?: string;
  thumbImageUrl?: string;
  webpageUrl?: string;
  userName?: string;
}

export interface PageMessage {
  eventType?: string;
  /** How pages of the payment service call it. */
  eventName?: string;
  /**
   * The caller replaces a missing `data` by an empty object, so the handlers can destructure it
   * and fill in their own defaults.
   */
  data?: PageWish;
}

/** What a request needs of the page that made it. */
export interface RequestingPage {
  /**
   * Posts the object as JSON text; without a mounted web view the message is dropped.
   */
  reply(message: object): void;
  /** The user went to the payment application: the page hears when he is back. */
  isAlipaying: boolean;
}

function openMiniProgram(
  { wxName = '', path = '', miniProgramType = 0 }: PageWish,
  page: RequestingPage,
) {
  const open = () => {
    const program = { userName: wxName, path, miniProgramType };
    ShareSvc.launchMiniProgram(program, (isOpened) => {
      if (!isOpened) AppAlert.alert(t('jumpFailCheckWechat'));
      // Android tells when the user comes back.
      else if (device.os === 'ios') {
        // On iOS the launch itself is reported as the result, in the `miniProgramResponse` form
        // that `useWebPage` also uses.
        const data = { errorCode: 0, extMsg: 'success' };
        page.reply({ eventType: 'miniProgramResponse', data });
      }
    });
    // Doesn't wait for the callback, so launches that fail are counted as well.
    track('UA_APP_STORE', { step: '打开小程序', wxName });
  };
  withMessenger(open, AppAlert.alert);
}

/** The query belongs to the page within the mini program, not to the link. */
function alipayAddress(path: string) {
  // `pages/pay?id=1&to=2` becomes `pages/pay?id%3D1%26to%3D2`. Left as it is, `&to=2` would end
  // the `page` value and be read as a parameter of the outer link.
  const [page, query] = path.split('?');
  const target = query ? `${page}?${encodeURIComponent(query)}` : page;
  return `alipays://platformapi/startapp?appId=${AppConfig.alipayMiniProgramId}&page=${target}`;
}

async function openAliMiniProgram({ path = '' }: PageWish, page: RequestingPage) {
  const address = alipayAddress(path);
  kzlog(`跳转到支付宝小程序：${address}`);
  // Set before the link opens, because the application can go to the background while the promise
  // is still pending.
  page.isAlipaying = true;
  try {
    await openExternalLink(address);
  } catch {
    // Nobody left, so the next return to the foreground must not be reported to the page as a
    // visit to Alipay.
    page.isAlipaying = false;
    AppAlert.alert(t('hint'), t('alipayNotInstalled'), [
      { text: t('cancel') },
      { text: t('copyLink'), onPress: () => setStringAsync(address) },
    ]);
  }
}

/**
 * Takes the saving as a function, so that it begins only once permission was given.
 */
async function saveToAlbum(saving: () => Promise<unknown>) {
  Toast.loading();
  const answer = await requestPhotoLibraryPermission();
  // Limited access is enough; any other answer ends here with a notice.
  if (answer !== 'granted' && answer !== 'limited') {
    Toast.show(t('giveAlbumPre'));
    return;
  }
  try {
    await saving();
    Toast.success(t('saveSuccess'));
  } catch (error) {
    Toast.dismiss(() => showError(error));
  }
}

/**
 * Replies under the `eventType` that asked, whether it worked or not; the page tells the cases
 * apart by `isSuccess`.
 */
async function tellLocation(eventType: string, page: RequestingPage) {
  const fail = (message: string) => page.reply({ eventType, data: { isSuccess: false, message } });
  try {
    if (!(await LocationReader.requestPermission())) {
      fail(t('locationPermissionNotEnabled'));
      return;
    }
    const position = await LocationReader.getExactLocation();
    page.reply({ eventType, data: { isSuccess: true, message: 'success', position } });
  } catch {
    // Phones without the services of the large makers know none.
    fail(t('positionNotFound'));
  }
}

function shareCard(card: PageWish, eventType: string, page: RequestingPage) {
  // Missing and empty fields alike are sent as a single blank.
  const text = (value?: string) => value || ' ';
  const share = () => {
    const { title, desc, thumbImageUrl, webpageUrl, userName, path, miniProgramType } = card;
    const shared = {
      title: text(title),
      desc: text(desc),
      thumbImageUrl: text(thumbImageUrl),
      webpageUrl: text(webpageUrl),
      userName: text(userName),
      path: text(path),
      miniProgramType: String(miniProgramType ?? 0),
      hdImageDataFilePath: text(thumbImageUrl),
    };
    ShareSvc.shareMiniProgram(shared, (isShared) => {
      // This answer is named by `type`, not by `eventType` as the others are:
      // `shareMiniProgramSuccess`.
      if (isShared) page.reply({ type: `${eventType}Success` });
      else AppAlert.alert(t('jumpFailCheckWechat'));
    });
  };
  withMessenger(share, AppAlert.alert);
}

/** What web pages can ask of the device, by the `eventType` of their message. */
export const pageRequests: Record<
  string,
  (data: PageWish, page: RequestingPage, eventType: string) => unknown
> = {
  openMiniProgram,
  openAliMiniProgram,
  // All pictures are saved at once. The first failure rejects the whole, so success is shown only
  // if every one was kept.
  saveImages: ({ urls = [] }) => saveToAlbum(() => Promise.all(urls.map((url) => album.save(url)))),
  saveVideo: ({ url = '' }) => saveToAlbum(() => album.saveVideo(url)),
  getLocation: (_data, page, eventType) => tellLocation(eventType, page),
  shareMiniProgram: (card, page, eventType) => shareCard(card, eventType, page),
};
