import { minus, plus, times } from '../../../src/core/numbers/DecimalMath';
import { demoSecurityCode as securityCode } from '../seedUnit';
import type { BusyShop } from './busyShop';

const RECHARGE = 'vx-mdm-payForRechargeMoney';

/** What customers pay before they get anything for it, and what goes back. */
export function paidInAdvance(shop: BusyShop, coupon: number) {
  const { random, owner, bosses, customers, service, attempt, head, paid, pickOf } = shop;
  const card = { title: '七次卡', price: 100, times: 7 };
  const timesCardId: number = owner.ask('vx-rofa-timesCard-save', {
    ...card,
    servGoods: service,
  }).val;
  const price = 199;
  const benefits = { score: 300, giftMoney: 20, coupons: [{ couponId: coupon, num: 1 }] };
  const rank = { name: '年度金卡', price, effectiveMonths: 12, benefits };
  const svipId: number = owner.ask('vx-rofa-svip-save', rank).val;
  /** Uses of cards: services that were paid before. */
  const used = { num: 0, money: 0 };
  const usesOf = new Map<number, number>();
  /** What the first uses of a card were paid with; all of them, with its price. */
  const worthOf = (uses: number) =>
    uses === card.times
      ? card.price
      : times(Math.floor((card.price * 100) / card.times) / 100, uses);

  const recharge = (money: number, giftsMoney: number) => {
    const at = random.pick(bosses);
    const sums = { rechargeMoney: money, giftsMoney, totalMoney: money };
    const main = head(at, { compId: random.pick(customers), ...sums });
    const form = { isPend: '0', main, details: [], payways: paid(at, money), fin: {} };
    shop.keep('recharge', at, form, attempt(at, RECHARGE, form));
  };

  const deeds = {
    recharge: () => recharge(random.int(1, 5) * 100, random.pick([0, 30])),
    payOut: () => recharge(-50, 0),
    editRecharge() {
      const bill = pickOf('recharge');
      if (!bill) return;
      const { at, id, form } = bill;
      const { ver } = at.ask('vx-rofa-finInVipRechargeBill-getBillFull', { id }).main;
      const money = random.int(1, 5) * 100;
      const sums = { rechargeMoney: money, totalMoney: money, giftsMoney: 10 };
      const main = head(at, { compId: form.main.compId, ...sums, id, ver });
      attempt(at, RECHARGE, { ...form, main, payways: paid(at, money) });
    },
    cancelRecharge() {
      const bill = pickOf('recharge');
      const method = 'vx-rofa-finInVipRechargeBill-deleteBill';
      if (bill) attempt(bill.at, method, { id: bill.id, securityCode });
    },
    sellCard() {
      const at = random.pick(bosses);
      const details = [{ timesCardId, price: card.price, num: 1, money: card.price }];
      const main = head(at, { compId: random.pick(customers), totalMoney: card.price });
      const form = { main, details, payways: paid(at, card.price), fin: {} };
      shop.keep('card', at, form, attempt(at, 'vx-rofa-timesCardRecharge-saveBill', form));
    },
    useCard() {
      const held = pickOf('card');
      const useTimes = random.int(1, 3);
      if (!held || !attempt(held.at, 'vx-rofa-timesCard-use', { id: held.id, useTimes })) return;
      const before = usesOf.get(held.id) ?? 0;
      const now = before + useTimes;
      usesOf.set(held.id, now);
      used.num += useTimes;
      used.money = plus(used.money, minus(worthOf(now), worthOf(before)));
    },
    sellRank() {
      const at = random.pick(bosses);
      const main = head(at, { compId: random.pick(customers), svipId, price, totalMoney: price });
      const form = { main, details: [], payways: paid(at, price), fin: {} };
      const reply = attempt(at, 'vx-rofa-svipBill-saveBill', form);
      if (!reply || random.chance(0.6)) return;
      const reclaimBenefits = random.chance(0.5);
      attempt(at, 'vx-rofa-svipBill-cancel', { id: reply.val, reclaimBenefits, securityCode });
    },
  };
  return { deeds, used };
}
