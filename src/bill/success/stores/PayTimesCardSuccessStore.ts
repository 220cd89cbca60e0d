import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { billInfo } from '../billInfo';
import { CustomerPaySuccessStore } from './CustomerPaySuccessStore';

export class PayTimesCardSuccessStore extends CustomerPaySuccessStore {
  override title = t('consumeSuccess');
  override dataSource = this.withItems([
    billInfo(t('timesCard'), this.data.extraInfo?.title),
    billInfo(t('consumeTimes'), this.data.extraInfo?.useTimes),
    billInfo(t('businessTime'), DateUtl.dateText(this.data.date)),
  ]);
}
