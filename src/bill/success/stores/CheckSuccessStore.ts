import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import { spaced } from '../../../core/texts/punctuation';
import { BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';

function applyStep(planId?: number) {
  if (!planId || !PermissionSvc.hasPermission(Features.check.deal)) return undefined;
  const tell = () => EventBus.emit(EventTypes.APPLY_COUNT, { planId });
  return { title: 'applyCount', tell } as const;
}

export class CheckSuccessStore extends BillSuccessStore {
  override title = spaced(t('check'), t('success'));
  override showPrint = false;
  override billingScreen = 'CheckBillEditor';
  override nextStep = applyStep(this.data.planId);
  override dataSource = {
    totalItems: [],
    keyItems: [billInfo(t('billno'), this.data.billNo)],
    items: [
      billInfo(t('checkNum'), this.data.totalNum),
      billInfo(t('checkResult'), this.data.billStatus),
      billInfo(t('date'), DateUtl.dateText(this.data.date)),
    ],
  };
}
