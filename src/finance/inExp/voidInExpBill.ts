import { SaveKeys } from '../../core/SaveKeys';
import { incomeExpenseApi } from './incomeExpenseApi';

const saveKeys = new SaveKeys();

/** Takes a bill out of force; 1 stands for income, anything else for an expense. */
export function voidInExpBill(inExpType: number, id: number) {
  const { fetchDeleteInBill, fetchDeleteExpBill } = incomeExpenseApi;
  const send = Number(inExpType) === 1 ? fetchDeleteInBill : fetchDeleteExpBill;
  return saveKeys.save(id, 'void', (hashKey) => send({ jsonParam: { id, hashKey } }));
}
