import { t } from '../../../core/texts/i18n';
import { CustomerPaySuccessStore } from './CustomerPaySuccessStore';

export class CollectMoneySuccessStore extends CustomerPaySuccessStore {
  override title = t('receiveMoneySuccess');
}
