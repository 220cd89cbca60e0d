/*
 * Runs an action after two checks, that this device can reach others and that WeChat is installed,
 * and says through `tell` which of them failed. Opening a mini program adds one more report, for a
 * launch that fails after both passed.
 */
import { t } from '../../core/texts/i18n';
import { SharePlatform, ShareSvc } from '../../platform/ShareSvc';
import { Toast } from './Toast';

type MiniProgram = Parameters<typeof ShareSvc.launchMiniProgram>[0];

type Tell = (reason: string) => void;

/** Does what needs the messenger on this device, or tells why it can't be done. */
export function withMessenger(action: () => void, tell: Tell = Toast.show) {
  if (!ShareSvc.reachesOthers) {
    tell(t('noMiniPrograms'));
    return;
  }
  ShareSvc.isInstall(SharePlatform.wechat, (isInstalled) => {
    if (isInstalled) action();
    else tell(t('jumpFailUninstallWechat'));
  });
}

export const openMiniProgram = (program: MiniProgram, tell: Tell = Toast.show) =>
  withMessenger(() => {
    ShareSvc.launchMiniProgram(program, (isOpened) => {
      if (!isOpened) tell(t('jumpFailCheckWechat'));
    });
  }, tell);
