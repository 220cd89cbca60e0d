import { askMoneyDay } from '../../bill/paying/settle/askMoneyDay';
import type { MoneyDay } from '../../bill/saleForm';
import { ASKS_MONEY_DAY } from '../../bill/saveRefusals';
import { withLoading } from '../../components/popup/withLoading';
import { saveStep } from '../../core/saving/saveStep';
import type { KZError } from '../../net/KZError';
import { type InExpRow, incomeExpenseApi } from './incomeExpenseApi';
import { tellInExpChanged } from './tellInExpChanged';

/** Takes a bill out of force; 1 stands for income, anything else for an expense. */
export function voidInExpBill(inExpType: number, id: number, moneyDay?: MoneyDay) {
  const { fetchDeleteInBill, fetchDeleteExpBill } = incomeExpenseApi;
  const send = Number(inExpType) === 1 ? fetchDeleteInBill : fetchDeleteExpBill;
  const cancel = (hashKey: string) => send({ jsonParam: { id, hashKey, moneyDay } });
  return saveStep(`inExp ${id}`, 'void', cancel, tellInExpChanged);
}

/** The same for a user, who knows whether money of an earlier day moves today or was noted wrongly then. */
export async function voidAsking({ inExpType, id, proDate }: InExpRow) {
  const voidFor = (moneyDay: MoneyDay) => withLoading(() => voidInExpBill(inExpType, id, moneyDay));
  try {
    await voidFor('ask');
  } catch (error) {
    if ((error as KZError).errorCode !== ASKS_MONEY_DAY) throw error;
    await voidFor(await askMoneyDay(proDate));
  }
}
