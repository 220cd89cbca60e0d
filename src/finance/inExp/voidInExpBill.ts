import type { MoneyDay } from '../../bill/saleForm';
import { saveStep } from '../../core/saving/saveStep';
import { incomeExpenseApi } from './incomeExpenseApi';
import { tellInExpChanged } from './tellInExpChanged';

/** Takes a bill out of force; 1 stands for income, anything else for an expense. */
export function voidInExpBill(inExpType: number, id: number, moneyDay?: MoneyDay) {
  const { fetchDeleteInBill, fetchDeleteExpBill } = incomeExpenseApi;
  const send = Number(inExpType) === 1 ? fetchDeleteInBill : fetchDeleteExpBill;
  const cancel = (hashKey: string) => send({ jsonParam: { id, hashKey, moneyDay } });
  return saveStep(`inExp ${id}`, 'void', cancel, tellInExpChanged);
}
