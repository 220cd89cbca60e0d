import { runInAction } from 'mobx';
import { AppAlert } from '../../../components/popup/AppAlert';
import { AppConfig } from '../../../core/AppConfig';
import { captureSession } from '../../../core/captureSession';
import { t } from '../../../core/i18n';
import { ParameterOwner } from '../../../core/parameters';
import { stores } from '../../../core/stores';
import type { KZError } from '../../../net/KZError';
import { RequestSvc } from '../../../net/RequestSvc';
import type { Navigation } from './FunctionItem';

async function switchOn() {
  const { commonStore } = stores;
  const isSameSession = captureSession();
  const code = 'enable_act_full_reduce';
  const data = [{ code, domainKind: 'business', ownerId: commonStore.unitId, val: 1 }];
  await RequestSvc.saveSystemParam({ jsonParam: { ownerKind: ParameterOwner.unit, data } });
  if (!isSameSession()) return;
  runInAction(() => {
    commonStore.enableFullReduction = true;
  });
}

/** Looking for the activity is wanting it: the unit's switch is turned on first. */
export async function openFullReductionRecords(navigation: Navigation) {
  const open = () => navigation.navigate('FullReductionRecordScreen');
  if (stores.commonStore.enableFullReduction) return open();
  try {
    await switchOn();
  } catch (error) {
    AppAlert.alert((error as KZError).message);
    return;
  }
  const url = `${AppConfig.commonWebDocUrl}helpCenter/doc/${AppConfig.fullReductionDocId}`;
  AppAlert.alert(t('hint'), t('autoOpenFullDiscount'), [
    { text: t('takeTutorials'), onPress: () => navigation.push('WebScreen', { url }) },
    { text: t('continue'), onPress: open },
  ]);
}
