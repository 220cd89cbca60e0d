/** Codes of the applications with which things are shared. */
export const SharePlatform = { wechat: 2 } as const;

interface MiniProgram {
  /** The account of the mini program. */
  userName: string;
  path: string;
  /** 0 is the released version. */
  miniProgramType: number;
}

interface MiniProgramCard {
  title: string;
  desc: string;
  thumImageUrl: string;
  /** For those who can't open mini programs. */
  webpageUrl: string;
  userName: string;
  path: string;
  /** "0" is the released version. */
  miniProgramType: string;
  hdImageDataFilePath: string;
}

/**
 * Other applications on the device, reached through a share service. Without one no such
 * application counts as installed, no mini program opens and nothing is shared.
 */
export const ShareSvc = {
  isInstall(_platform: number, callback: (isInstalled: boolean) => void) {
    callback(false);
  },

  launchMiniProgram(_program: MiniProgram, callback: (isOpened: boolean) => void) {
    callback(false);
  },

  shareMiniProgram(
    _card: MiniProgramCard,
    callback: (isShared: boolean, error?: Error | string) => void,
  ) {
    callback(false);
  },
};
