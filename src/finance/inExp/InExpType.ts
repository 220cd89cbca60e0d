import { DictType } from '../../db/DictType';

/** Whether money came in or was spent. */
export const InExpType = { INCOME: 'income', EXPENSES: 'expenses' } as const;

export type InExpType = (typeof InExpType)[keyof typeof InExpType];

/** The category of what goes from one account of the shop to another: it is neither earned nor spent. */
export const OWN_TRANSFER = 'own';

/** By the number that stands for each in bills and lists. */
export const inExpTypeOf = (wire: number): InExpType =>
  Number(wire) === 1 ? InExpType.INCOME : InExpType.EXPENSES;

export const inExpTypeNumber = (type: InExpType) => (type === InExpType.INCOME ? 1 : 2);

/** The dictionary of its categories. */
export const categoryDict = (type: InExpType) =>
  type === InExpType.INCOME ? DictType.income : DictType.expense;
