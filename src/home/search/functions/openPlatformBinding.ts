import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { AppConfig } from '../../../core/AppConfig';
import { t } from '../../../core/i18n';
import { RequestSvc } from '../../../net/RequestSvc';
import type { Navigation } from './FunctionItem';

/** Where the shop is joined to the platforms that sell vouchers for it. */
export async function openPlatformBinding(navigation: Navigation) {
  Toast.loading();
  try {
    const { data } = await RequestSvc.startRequest({ apiKey: 'vx-qtr-groupon-trustLogin' });
    navigation.navigate('WebScreen', {
      title: t('Platform binding'),
      url: `${AppConfig.mop}home?sessionId=${data.sessionId}&type=qk`,
    });
    Toast.dismiss();
  } catch (error) {
    Toast.dismiss(() => showError(error));
  }
}
