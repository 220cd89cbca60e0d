import { AppAlert } from '../../../components/popup/AppAlert';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import type { Navigation } from './FunctionItem';

/** Without points there is nothing to multiply, so a shop without them is led to their settings. */
export function openMultiplePoints(navigation: Navigation) {
  if (stores.commonStore.useScore) {
    navigation.navigate('MultiIntegralScreen');
    return;
  }
  AppAlert.alert(t('hint'), t('firstOpenScore'), [
    { text: t('cancel') },
    { text: t('goOpen'), onPress: () => navigation.navigate('ScoreIndexScreen') },
  ]);
}
