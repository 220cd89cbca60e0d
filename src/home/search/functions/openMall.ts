import { Toast } from '../../../components/popup/Toast';
import { AppConfig } from '../../../core/AppConfig';
import { t } from '../../../core/texts/i18n';
import { SharePlatform, ShareSvc } from '../../../platform/ShareSvc';

/** The mini program in which the shop's own customers can buy from the maker's mall. */
export function openMall() {
  ShareSvc.isInstall(SharePlatform.wechat, (isInstalled) => {
    if (!isInstalled) {
      Toast.show(t('jumpFailUninstallWechat'));
      return;
    }
    const { userName, tenantId, sellerId } = AppConfig.mallMiniProgram;
    const path = `pages/index/index?page=shop&tenantId=${tenantId}&sellerId=${sellerId}`;
    ShareSvc.launchMiniProgram({ userName, path, miniProgramType: 0 }, (isOpened) => {
      if (!isOpened) Toast.show(t('jumpFailCheckWechat'));
    });
  });
}
