import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { AppConfig } from '../../../core/AppConfig';
import { t } from '../../../core/i18n';
import { saveParameter } from '../../../core/saveParameter';
import { stores } from '../../../core/stores';
import type { Navigation } from './FunctionItem';

/** Looking for the activity is wanting it: the unit's switch is turned on first. */
export async function openFullReductionRecords(navigation: Navigation) {
  const open = () => navigation.navigate('FullReductionRecordScreen');
  if (stores.commonStore.enableFullReduction) return open();
  try {
    await saveParameter('enable_act_full_reduce', true);
  } catch (error) {
    showError(error);
    return;
  }
  const url = `${AppConfig.commonWebDocUrl}helpCenter/doc/${AppConfig.fullReductionDocId}`;
  AppAlert.alert(t('hint'), t('autoOpenFullDiscount'), [
    { text: t('takeTutorials'), onPress: () => navigation.push('WebScreen', { url }) },
    { text: t('continue'), onPress: open },
  ]);
}
