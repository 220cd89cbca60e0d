import { dateText } from '../core/records/record';
import { act, type Goods, head, type Pay, payways, pieceOf } from './deeds';
import { shop } from './openStory';
import { HERE } from './people';

const NOTES = {
  income: ['vx-rofa-finInBill-saveBill', 'vx-rofa-finInBill-deleteBill', 'in1'],
  expense: ['vx-rofa-finExpBill-saveBill', 'vx-rofa-finExpBill-deleteBill', 'out1'],
} as const;

/** Money that has nothing to do with goods. */
export function note(
  kind: keyof typeof NOTES,
  pay: Pay,
  { day = dateText(), shopId = HERE }: { day?: string; shopId?: number } = {},
) {
  const [save, remove, catId] = NOTES[kind];
  const ways = payways(pay, shopId);
  const details = [{ catId, money: ways[0].money }];
  const main = { ...head(shopId), proDate: day, rem: '' };
  const { val: id } = act('the owner', save, { main, details, payways: ways }, shopId);
  return { void: () => act('the owner', remove, { id }, shopId) };
}

export interface Purchase {
  from?: string;
  goods: Goods;
  /** Of one piece. */
  cost: number;
  pay?: Pay;
}

/** Goods come from a supplier, who gets what is paid at once. */
export function buy({ from = 'Lee', goods, cost, pay = {} }: Purchase): number {
  const details = Object.entries(goods).map(([name, num]) => {
    const price = { price: cost, realPrice: cost, money: num * cost };
    return { ...pieceOf(name), num, ...price };
  });
  const totalMoney = details.reduce((sum, { money }) => sum + money, 0);
  const main = { ...head(), compId: shop.suppliers[from], totalMoney };
  const form = { isPend: 0, main, details, payways: payways(pay), fin: {}, actIds: [-1] };
  return act('the owner', 'vx-rofa-savePurchaseBill', form).val;
}

export function paySupplier(payMoney: number, from = 'Lee') {
  const by = { accountId: shop.accounts.drawer, payCap: 1 };
  const form = { ...head(), compId: shop.suppliers[from], payMoney, ...by };
  return act('the owner', 'vx-mdm-payForGiveMoney', form);
}
