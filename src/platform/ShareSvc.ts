import { DeviceEventEmitter } from 'react-native';
import { shareSheet } from './shareSheet';

/** Codes of the applications with which things are shared. */
export const SharePlatform = { wechat: 2 } as const;

interface MiniProgram {
  /** The account of the mini program. */
  userName: string;
  path: string;
  /** 0 is the released version. */
  miniProgramType: number | string;
}

/** What one says when the user comes back from it. */
export interface MiniProgramAnswer {
  errorCode?: number;
  extMsg?: string;
}

export interface MiniProgramCard {
  title: string;
  desc: string;
  thumbImageUrl: string;
  /** For those who can't open mini programs. */
  webpageUrl: string;
  userName: string;
  path: string;
  /** "0" is the released version. */
  miniProgramType: string;
  hdImageDataFilePath: string;
}

/** Gets the reason when nothing was shared. */
type ShareCallback = (isShared: boolean, error?: Error | string) => void;

function answer(sharing: Promise<void>, callback?: ShareCallback) {
  sharing.then(
    () => callback?.(true),
    (error: Error) => callback?.(false, error),
  );
}

const sharePicture = (address: string, callback?: ShareCallback) =>
  answer(shareSheet.sharePictures([address]), callback);

/**
 * Other applications on the device. Texts, links, pictures and papers go to the system's own sheet,
 * on which the user chooses who gets them. A single application is only reached through a share
 * service: without one it doesn't count as installed, and no mini program opens.
 */
export const ShareSvc = {
  /** Whether there is a share service. */
  reachesOthers: false as boolean,

  isInstall(_platform: number, callback: (isInstalled: boolean) => void) {
    callback(false);
  },

  launchMiniProgram(_program: MiniProgram, callback: (isOpened: boolean) => void) {
    callback(false);
  },

  shareMiniProgram(_card: MiniProgramCard, callback: ShareCallback) {
    callback(false);
  },

  /** Tells what a mini program answered when the user came back from it. */
  onMiniProgramResponse(listener: (response: MiniProgramAnswer) => void): () => void {
    const subscription = DeviceEventEmitter.addListener('WX_MINIPROGRAM_RESPONSE', listener);
    return () => subscription.remove();
  },

  shareText({ text }: { text: string }, callback?: ShareCallback) {
    answer(shareSheet.shareText({ text }), callback);
  },

  shareUrlLink(
    link: { shareUrlLink: string; shareTitle?: string; shareDesc?: string },
    callback?: ShareCallback,
  ) {
    const { shareUrlLink: url, shareTitle: title, shareDesc: text } = link;
    answer(shareSheet.shareText({ title, text, url }), callback);
  },

  shareNetImg: ({ shareImgUrl }: { shareImgUrl: string }, callback?: ShareCallback) =>
    sharePicture(shareImgUrl, callback),

  /** The picture is a file on the device. */
  shareLocalImage: ({ shareImgUrl }: { shareImgUrl: string }, callback?: ShareCallback) =>
    sharePicture(shareImgUrl, callback),

  shareBase64Img({ shareBase64ImgStr }: { shareBase64ImgStr: string }, callback?: ShareCallback) {
    const content = shareBase64ImgStr.replace(/^data:[^,]*,/, '');
    sharePicture(`data:image/png;base64,${content}`, callback);
  },

  shareImageURLs(urls: string[], callback?: ShareCallback) {
    answer(shareSheet.sharePictures(urls), callback);
  },

  shareBoard(
    { title, text, url }: { title?: string; text?: string; url?: string },
    callback?: ShareCallback,
  ) {
    answer(shareSheet.shareText({ title, text, url }), callback);
  },

  sharePdf(address: string, name: string, callback?: ShareCallback) {
    answer(shareSheet.sharePdf(address, name), callback);
  },
};
