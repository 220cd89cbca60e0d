import { observer } from 'mobx-react-lite';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import { PayModeUtl } from '../../payment/PayModeUtl';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { isSaleBill } from '../isSaleBill';
import { PayOffer } from '../PayOffer';

/** Whoever fetches ordered goods may have paid for them without naming the order: that lies on his balance. */
export const BalanceOffer = observer(function BalanceOffer(props: { page: BillPayingScreenStore }) {
  const { page } = props;
  const { bill, payingStore } = page;
  const model = page.customPayModels.find(({ type }) => type === BillCustomPayModelType.balancePay);
  if (!isSaleBill(bill) || !bill.isDelivery || !model) return null;
  if (PayModeUtl.isDeduction(model.payMode)) return null;
  const money = Math.min(bill.storedPayment.spendable(model.type), payingStore.dueMoney);
  if (money <= 0) return null;
  return (
    <PayOffer
      text={t('payWithBalance', { money: moneyText(money) })}
      isTaken={model.value > 0}
      onPress={() => page.fillStoredMoney(model)}
    />
  );
});
