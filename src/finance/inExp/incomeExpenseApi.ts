import { divide, plus, round, times } from '../../core/numbers/DecimalMath';
import { DictType } from '../../db/DictType';
import type { GoodsPictures } from '../../goods/editor/images/GoodsPictures';
import type { Params } from '../../net/NetClient';
import { operation, type Rows } from '../../net/operation';
import { OWN_TRANSFER } from './InExpType';

/** What money came in for, or what it was spent on. */
export interface InExpCategory {
  id: number;
  codeName: string;
  namepy?: string;
  /** Stands for the category in bills. */
  bizCode: string;
  flag: number;
}

export interface InExpRow {
  id: number;
  billId: number;
  /** 1 income, 2 expense. */
  inExpType: number;
  money: number;
  billNo: string;
  proDate: string;
  rem?: string;
  flag: number;
  vxCaption?: { catId?: string; accountId?: string; ownerId?: string };
}

/** The bills of a day, on a page perhaps only some of them; the sums are those of the whole day. */
export interface InExpDay {
  proDate: string;
  inMoney: number;
  outMoney: number;
  oneDetDTOList: InExpRow[];
}

export interface CategorySum {
  catId: string;
  catName: string;
  money: number;
  /** In percent. */
  ratio: number;
}

/** A whole bill. */
export interface InExpBill {
  main: Parameters<GoodsPictures['load']>[0] & {
    billNo: string;
    /** -1 once it is cancelled. */
    flag: number;
    proDate: string;
    ownerId: number;
    rem?: string;
    vxCaption?: { ownerId?: string };
  };
  details: { catId: string; money: number; vxCaption?: { catId?: string } }[];
  payways: { accountId: number; vxCaption?: { accountId?: string } }[];
}

export interface SavedInExp {
  val: number;
}

const loadChart = operation<Rows<Omit<CategorySum, 'ratio'> & Partial<CategorySum>>>(
  'vx-rofa-finInExpBill-findClsSumChart',
);

/** Not every server works out the shares. */
async function fetchInExpBillChart(params: Params) {
  const { data } = await loadChart(params);
  const sums = data.rows ?? [];
  const total = sums.reduce((sum, { money }) => plus(sum, money), 0);
  const share = (money: number) => (total ? round(times(divide(money, total), 100), 2) : 0);
  return sums.map((sum): CategorySum => ({ ...sum, ratio: sum.ratio ?? share(sum.money) }));
}

const listCategories = operation<Rows<InExpCategory>>('vx-config-list-dict');

/** What the shop calls it when money goes from one of its accounts to another. Not every server has a category for that. */
async function findOwnTransfers() {
  const jsonParam = { typeId: DictType.expense, flag: 1 };
  const { data } = await listCategories({ jsonParam, pageSize: 0 });
  return data.rows?.find(({ bizCode }) => bizCode === OWN_TRANSFER)?.codeName;
}

/** The server's operations on income and expenses. */
export const incomeExpenseApi = {
  fetchInExpBill: operation<Rows<InExpDay>>('vx-rofa-finInExpBill-findBillWithOneDet'),
  fetchSaveInBill: operation<SavedInExp>('vx-rofa-finInBill-saveBill'),
  fetchSaveExpBill: operation<SavedInExp>('vx-rofa-finExpBill-saveBill'),
  fetchDeleteInBill: operation('vx-rofa-finInBill-deleteBill'),
  fetchDeleteExpBill: operation('vx-rofa-finExpBill-deleteBill'),
  fetchInExpBillDetail: operation<InExpBill>('vx-rofa-finInExpBIll-getBillFull'),
  fetchInExpBillDetailList: operation<Rows<InExpRow>>('vx-rofa-finInExpDetail-list'),
  fetchInExpBillClsSumList: operation<Rows<CategorySum>>('vx-rofa-finInExpBill-findClsSumList'),
  fetchInExpBillChart,
  listCategories,
  findOwnTransfers,
  saveCategory: operation<{ val: number }>('vx-config-save-dict'),
  enableCategory: operation('vx-config-enable-dict'),
  disableCategory: operation('vx-config-disable-dict'),
};
