import { t } from '../../../core/texts/i18n';
import { CustomerPaySuccessStore } from './CustomerPaySuccessStore';

export class RechargeSuccessStore extends CustomerPaySuccessStore {
  override title = t(Number(this.data.totalSum) < 0 ? 'refundSuccess' : 'rechargeSuccess');
}
