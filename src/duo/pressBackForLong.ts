import { userAlert } from '../components/popup/userAlert';
import { LocalEventKeys, LocalSettings } from '../core/parameters/LocalSettings';
import { t } from '../core/texts/i18n';
import { returnHome } from '../navigation/returnHome';
import { device } from '../platform/device';
import { getCurrentDuoContextChangeBlocker } from './DuoContextDraft';
import type { NavigationHeaderProps } from './NavigationHeaderProps';

const ON = 2;
const isOn = (key: 'ENABLE_BACK_HOME' | 'ASK_BEFORE_BACK_HOME') =>
  LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys[key]) === ON;

/** Takes the user home from any depth, where the shop has switched this on for the device. */
export async function pressBackForLong({ enableBackToHome }: NavigationHeaderProps) {
  if (device.isTablet || !isOn('ENABLE_BACK_HOME')) return;
  if (enableBackToHome === 'never') return;
  // A page with unsaved work asks by itself.
  const asks = enableBackToHome === 'ask' && !getCurrentDuoContextChangeBlocker();
  if (asks && isOn('ASK_BEFORE_BACK_HOME')) {
    const question = {
      message: t('returnHomeEvenDataMayNotSave'),
      confirmBtnTxt: t('backHomeSet'),
    };
    const isConfirmed = await userAlert(question).then(
      () => true,
      () => false,
    );
    if (!isConfirmed) return;
  }
  returnHome();
}
