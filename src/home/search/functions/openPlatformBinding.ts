import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { AppConfig } from '../../../core/AppConfig';
import { t } from '../../../core/texts/i18n';
import { HomeSvc } from '../../HomeSvc';
import type { Navigation } from './FunctionItem';

/** Where the shop is joined to the platforms that sell vouchers for it. */
export async function openPlatformBinding(navigation: Navigation) {
  Toast.loading();
  try {
    const sessionId = await HomeSvc.logInToPlatforms();
    navigation.navigate('WebScreen', {
      title: t('Platform binding'),
      url: `${AppConfig.mop}home?sessionId=${sessionId}&type=qk`,
    });
    Toast.dismiss();
  } catch (error) {
    Toast.dismiss(() => showError(error));
  }
}
