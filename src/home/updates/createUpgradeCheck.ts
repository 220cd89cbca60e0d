import { runInAction } from 'mobx';
import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { AppConfig } from '../../core/AppConfig';
import { t } from '../../core/texts/i18n';
import { CommonErrorDealSvc } from '../../net/CommonErrorDealSvc';
import { operation } from '../../net/operation';
import { UpdateModule } from '../../platform/UpdateModule';
import { newerVersion } from './newerVersion';

interface Upgrade {
  /** 1 may, 2 must be installed. */
  upgradeFlag?: number | string;
  downloadUrl?: string;
  upgradeMessage?: string;
  upgradeDocId?: string;
}

const RECOMMENDED = 1;
const FORCED = 2;

const needUpgrade = operation<Upgrade | undefined>('vx-rofa-need-upgrade');

/**
 * Asks whether this version is still good, and gives what offers a newer one. An offer that may be
 * refused isn't repeated before the next start.
 */
export function createUpgradeCheck() {
  let isWanted = true;
  return async () => {
    if (!isWanted) return;
    const { data } = await needUpgrade();
    const { downloadUrl = '', upgradeMessage = '', upgradeDocId } = data ?? {};
    // Taken for another number, "0" would lock everybody out.
    const upgradeFlag = Number(data?.upgradeFlag ?? 0);
    runInAction(() => newerVersion.set(upgradeFlag > 0));
    if (!upgradeFlag) return;
    const force = upgradeFlag === FORCED;
    function upgrade() {
      if (!UpdateModule.accepts(downloadUrl)) return CommonErrorDealSvc.getInstance().openUpgrade();
      UpdateModule.showUpdateDlg({ force, msg: upgradeMessage, url: downloadUrl }).catch(showError);
    }
    return () => {
      isWanted = force;
      AppAlert.alert(t('updateRemind'), upgradeMessage || t('updateNews'), [
        ...(upgradeDocId
          ? [
              {
                text: t('helpDoc'),
                onPress: () => openHelpDoc(AppConfig.upgradeDocId || upgradeDocId),
              },
            ]
          : []),
        { text: t('upgrade'), onPress: upgrade },
        ...(upgradeFlag === RECOMMENDED ? [{ text: t('cancel') }] : []),
      ]);
    };
  };
}
