import { BillSubType } from '../../bill/BillSubType';
import type { BillResult } from '../../bill/editor/BillResult';
import { awaitedPayments } from '../../bill/paying/scanPay/awaitedPayments';
import { awaitPayment, tellUnpaid } from '../../bill/paying/settle/collectPayment';
import { withConsent } from '../../bill/refund/withConsent';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import type { CustomerPayStore } from './CustomerPayStore';

/**
 * Saves a payment and waits for what comes online. Only the save can fail: afterwards `isPaid` tells
 * whether the money came too.
 */
export async function settlePayment(
  store: CustomerPayStore,
): Promise<{ data: BillResult; isPaid: boolean }> {
  const { data, onlineMoney } = await withConsent((consent, moneyDay) => {
    Object.assign(store, { consent, moneyDay });
    return withLoading(() => store.submit());
  });
  if (!onlineMoney) {
    Toast.success(t('operateSuccess'));
    return { data, isPaid: true };
  }
  const bill = { billType: store.kind, billSubType: BillSubType.SALE };
  const awaited = { data, onlineMoney, ...bill };
  // Should the application end meanwhile, only this tells of the money that is to come.
  await awaitedPayments.add(awaited).catch(() => undefined);
  const state = await awaitPayment(awaited);
  const isPaid = state === 'paid';
  if (!isPaid) await tellUnpaid(awaited, state);
  return { data, isPaid };
}
