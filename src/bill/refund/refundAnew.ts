import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { captioned } from '../../core/texts/punctuation';
import { changedLines } from '../changedLines';
import { BillDetailsSvc } from '../details/BillDetailsSvc';
import { leftOf, SalesBillRefundInfoStore } from './SalesBillRefundInfoStore';

/** The refund of the same goods from the sale as it is by now, and what has changed of it. */
export async function refundAnew({ billItem: before, refundNums }: SalesBillRefundInfoStore) {
  const sale = await BillDetailsSvc.load(before.main.id);
  const { main, details = [] } = sale;
  const nums = details.flatMap((line) => {
    const num = Math.min(refundNums.get(line.id) ?? 0, leftOf(line));
    return num > 0 ? [[line.id, num] as const] : [];
  });
  const [was, is] = [before.main, main].map(({ totalMoney }) => moneyText(totalMoney));
  const [gone, goneNow] = [before.details, details].map((lines = []) =>
    lines.map((line) => ({ ...line, num: line.returnNum ?? 0 })),
  );
  return {
    now: new SalesBillRefundInfoStore(sale, new Map(nums)),
    parts: [
      ...(was === is ? [] : [`${t('totalMoney')} ${was} → ${is}`]),
      ...changedLines(before.details ?? [], details),
      ...changedLines(gone, goneNow).map((change) => captioned(t('returnno'), change)),
    ],
  };
}
