import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { AppConfig } from '../../../core/AppConfig';
import { hasMakerPages } from '../../../core/market/hasMakerPages';
import { saveParameter } from '../../../core/parameters/saveParameter';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import type { Navigation } from './FunctionItem';

/** Looking for the activity is wanting it: who may turn on the unit's switch does so. */
export async function openFullReductionRecords(navigation: Navigation) {
  const open = () => navigation.navigate('FullReductionRecordScreen');
  const { enableFullReduction } = stores.commonStore;
  if (enableFullReduction || !PermissionSvc.hasPermission(Features.fullReduction.add)) {
    return open();
  }
  try {
    await saveParameter('enable_act_full_reduce', true);
  } catch (error) {
    showError(error);
    return;
  }
  if (!hasMakerPages()) return open();
  const url = `${AppConfig.commonWebDocUrl}helpCenter/doc/${AppConfig.fullReductionDocId}`;
  AppAlert.alert(t('hint'), t('autoOpenFullDiscount'), [
    { text: t('takeTutorials'), onPress: () => navigation.push('WebScreen', { url }) },
    { text: t('continue'), onPress: open },
  ]);
}
