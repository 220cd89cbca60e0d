import { operation } from '../../net/operation';
import type { SaveReply } from '../editor/BillApiSvc';

const SAVE_TIMEOUT_MS = 60_000;

const save = operation<SaveReply & { rechargeUrl?: string }>('vx-rofa-saveBill', {
  timeout: SAVE_TIMEOUT_MS,
});
const giftRule = operation<{ opened?: boolean | number; payMode?: number }>(
  'vx-fin-acct-finAcctComp-getGiftMoneyPayMode',
);

interface GoesAlong {
  cash: number;
  coupons: boolean;
  offDebt?: number;
  /** So much less is paid for what stays than with the sale's own offers. */
  lostOffer?: number;
}

const goesAlong = operation<GoesAlong>('vx-rofa-salesbill-goesAlong');

export const RefundSvc = {
  save: (jsonParam: object) => save({ jsonParam }),

  /** What goes with pieces of a sale: how much cash, and whether its coupons do. Not every server says it. */
  async goesAlong(id: number, details: { id: number; num: number; money: number }[]) {
    const { data } = await goesAlong({ jsonParam: { id, details } });
    return data;
  },

  /** Whether bonus money is kept apart from what the customer recharged. */
  async isGiftApart(): Promise<boolean> {
    const { data } = await giftRule();
    return Number(data?.opened) === 1 || Boolean(Number(data?.payMode ?? 0));
  },
};
