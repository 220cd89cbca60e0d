import { saveParam } from '../../core/params';
import type { Rec } from '../../core/records/record';
import { testCoupon } from '../../testCoupon';
import { logIn, openTestShop } from '../../testShop';

export const HERE = 11;
export const ELSEWHERE = 12;
/** What a coupon takes off, and how many points pay one yuan. */
export const COUPON_MONEY = 10;
export const SCORE_FOR_ONE = 10;

const SHOPS = [HERE, ELSEWHERE] as const;
export type ShopId = (typeof SHOPS)[number];

/** How shops differ in what concerns their customers' money. */
export interface Ways {
  decimals: 0 | 2;
  /** Gifts are spent by themselves, and don't lie in one purse with what was paid in. */
  keepsGiftsApart: boolean;
  /** Stored money pays no debts by itself. */
  keepsDebtsApart: boolean;
}

export const SESSION = { id: '', unitId: 1, shopId: HERE, userId: 101, isBoss: true, origin: '' };

/** What each of the two shops gives with a sale, and takes for it. */
function setTerms({ ask }: ReturnType<typeof logIn>, coupon: number) {
  const execVal = { execType: 31, execOther: [{ num: 100, value: 10 }] };
  ask('vx-act-billedCashPlan-save', { execVal, roundMode: -1 });
  const { id, flag } = ask('vx-act-billedCashPlan-get');
  if (flag !== 1) ask('vx-act-billedCashPlan-enable', { id });
  const rules = [{ treshold: 300, coupons: [{ id: coupon, num: 1 }] }];
  ask('vx-rofa-billedCoupsPlan-save', { rules });
}

/** Whoever brought a customer gets 5 % of what he pays. */
function rewardFriends({ ask }: ReturnType<typeof logIn>) {
  const rewards = ['referral', 'consume', 'recharge'].map((key) => ({
    key,
    flag: key === 'consume',
    giftMoneyFlag: true,
    giftMoney: 5,
  }));
  ask('vx-rofa-referral-rewardConfig-save', { roundMode: '-1', rewards });
}

/**
 * Two shops of one business, whose sales bring cash back, coupons, points and rewards for friends. Who gives online money
 * back has to know their code.
 */
export function openStoryShop(securityCode: string) {
  openTestShop();
  const tills = { [HERE]: logIn(), [ELSEWHERE]: logIn() };
  tills[ELSEWHERE].ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: ELSEWHERE });
  const { ask } = tills[HERE];

  const coupon: number = ask('vx-rofa-saveCoup', testCoupon(COUPON_MONEY)).val;
  for (const shopId of SHOPS) setTerms(tills[shopId], coupon);
  rewardFriends(tills[HERE]);
  const { id: welcome } = ask('vx-rofa-getNewUserCouponPlan');
  if (welcome) ask('vx-rofa-disableNewUserCouponPlan', {}, { id: welcome });

  for (const shopId of SHOPS) saveParam('shop', shopId, 'usescore', '1', SESSION);
  const saveRule = 'vx-score-rule-scoreRule-saveRuleFromMeta';
  ask(saveRule, { domainKind: 21, money: 1, score: 1 });
  ask(saveRule, { domainKind: 22, money: 1, score: SCORE_FOR_ONE });

  const [service] = ask('vx-dres-spu-list', { servFlag: 1 }).rows;
  const card = { title: '改衣三次卡', price: 100, times: 3, servGoods: { id: service.id } };
  const benefits = { score: 50, giftMoney: 20, coupons: [{ couponId: coupon, num: 1 }] };
  const rank = { name: '年度金卡', price: 100, effectiveMonths: 12, benefits };
  const details: Rec<'dres_style_detail'>[] = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 60,
  }).rows;
  const styles = new Map(details.map((sku) => [sku.tenantSpuId, sku]));
  const accounts: Rec<'account'>[] = SHOPS.flatMap(
    (shopId) => ask('vx-fin-acct-list-by-tenantReal', { shopId }).rows,
  );
  return {
    tills,
    securityCode,
    /** Whose bills some were that another customer was taken for. */
    other: ask('vx-mdm-saveCustomer', { userName: '另一位客人' }).val as number,
    coupon,
    pass: ask('vx-rofa-timesCard-save', card).val as number,
    rank: ask('vx-rofa-svip-save', rank).val as number,
    skus: [...styles.values()].slice(0, 3),
    cashIn: (shop: ShopId): number =>
      accounts.find(({ name, shopId }) => name === '现金' && shopId === shop)?.id ?? 0,
    walletIn: (shop: ShopId): number =>
      accounts.find(({ acctType, shopId }) => acctType === 15 && shopId === shop)?.id ?? 0,
    setWays({ decimals, keepsGiftsApart, keepsDebtsApart }: Ways) {
      for (const shopId of SHOPS) {
        saveParam('shop', shopId, 'price_scale', String(decimals), SESSION);
        saveParam('shop', shopId, 'rofa_enable_verification', Number(keepsDebtsApart), SESSION);
      }
      ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: keepsGiftsApart ? 2 : 0 });
    },
  };
}

export type StoryShop = ReturnType<typeof openStoryShop>;
