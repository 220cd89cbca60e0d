import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { AppConfig, CodePushKey, IS_INTERNAL_VERSION } from '../../core/AppConfig';
import { t } from '../../core/texts/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import { appVersion } from '../../platform/appVersion';
import { codeUpdates } from '../../platform/codeUpdates';
import { device } from '../../platform/device';

function deploymentKeyOfBuild() {
  if (!IS_INTERNAL_VERSION) return AppConfig.codePushKey;
  return device.os === 'android' ? CodePushKey.androidStaging : CodePushKey.iOSStaging;
}

/** Newer scripts of the application, which come without the store. */
export const CodePushSvc = {
  /** Opens the page on which a newer package is installed. Told of are failures, and nothing new only with `showHud`. */
  async upgrade(showHud = true) {
    const deploymentKey = deploymentKeyOfBuild();
    if (showHud) Toast.loading(t('lookingForUpdates'));
    try {
      const packageInfo = await codeUpdates.check(deploymentKey);
      if (packageInfo) {
        Toast.endLoading();
        navigationRef.navigate('IncrementalUpgradeScreen', { packageInfo, deploymentKey });
      } else if (showHud) {
        Toast.show(t('nothingNewer'));
      }
    } catch (error) {
      Toast.dismiss(() => AppAlert.alert((error as Error).message));
    }
  },

  /** For those who still have this version of the application. */
  async checkForUpdate({ matchVer }: { matchVer?: string } = {}) {
    if (matchVer === appVersion) await CodePushSvc.upgrade(false);
  },
};
