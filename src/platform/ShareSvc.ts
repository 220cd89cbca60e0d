/** Codes of the applications with which things are shared. */
export const SharePlatform = { wechat: 2 } as const;

interface MiniProgram {
  /** The account of the mini program. */
  userName: string;
  path: string;
  /** 0 is the released version. */
  miniProgramType: number;
}

/**
 * Other applications on the device, reached through a share service. Without one no such
 * application counts as installed, and no mini program opens.
 */
export const ShareSvc = {
  isInstall(_platform: number, callback: (isInstalled: boolean) => void) {
    callback(false);
  },

  launchMiniProgram(_program: MiniProgram, callback: (isOpened: boolean) => void) {
    callback(false);
  },
};
