import { EventTypes } from '../../../core/events/EventTypes';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import { spaced } from '../../../core/texts/punctuation';
import { BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';

export class CheckSuccessStore extends BillSuccessStore {
  override title = spaced(t('check'), t('success'));
  override showPrint = false;
  override billingScreen = 'CheckBillEditor';
  override nextStep = PermissionSvc.hasPermission(Features.check.deal)
    ? ({ title: 'applyCount', event: EventTypes.APPLY_COUNT } as const)
    : undefined;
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
