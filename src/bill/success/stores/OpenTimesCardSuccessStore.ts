import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { billInfo } from '../billInfo';
import { CustomerPaySuccessStore } from './CustomerPaySuccessStore';

export class OpenTimesCardSuccessStore extends CustomerPaySuccessStore {
  override title = t('openTimesCardSuccess');
  override dataSource = this.withItems([
    billInfo(t('timesCard'), this.data.extraInfo?.title),
    billInfo(t('payway'), this.data.payway),
    billInfo(t('businessTime'), DateUtl.dateText(this.data.date)),
  ]);
}
