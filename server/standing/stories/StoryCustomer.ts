/*
 * Lives a story at the tills of a test shop, step by step, and remembers what became of each. A
 * caller hands a step to live(), which turns the places it names into bill ids, posts the matching
 * form and files the result under the next place. The story, the bill ids and the coupon keys
 * share that place as their index, so the same story can be replayed for a customer whose bills
 * have other ids. The remaining methods read back what the server now says of his bills, money and
 * coupons.
 */
import { randomUUID } from 'node:crypto';
import { BillRecordType } from '../../../src/bill/BillRecordType';
import type { SaleForm } from '../../../src/bill/saleForm';
import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import { isUnsold } from '../../bill/unsold';
import type { Bill } from '../../core/billKinds';
import { dateText, find } from '../../core/records/record';
import type { Step, Story } from './story';
import { HERE, SESSION, type ShopId, type StoryShop } from './storyShop';

const SAVE = 'vx-rofa-saveBill';
const CANCEL = 'vx-rofa-cancellationBill';

/** How the bill of a step is saved, and how it is cancelled. */
const METHODS: Record<Exclude<Step['does'], 'cancel' | 'scan' | 'payByPhone'>, [string, string]> = {
  sell: [SAVE, CANCEL],
  takeBack: [SAVE, CANCEL],
  collect: [SAVE, CANCEL],
  change: [SAVE, CANCEL],
  moveToOther: [SAVE, CANCEL],
  recharge: ['vx-mdm-payForRechargeMoney', 'vx-rofa-finInVipRechargeBill-deleteBill'],
  sellPass: ['vx-rofa-timesCardRecharge-saveBill', 'vx-rofa-timesCardRecharge-cancel'],
  usePass: ['vx-rofa-timesCard-use', CANCEL],
  sellRank: ['vx-rofa-svipBill-saveBill', 'vx-rofa-svipBill-cancel'],
};

type CouponKey = NonNullable<SaleForm['couponKeys']>[number];

/** Somebody to whom a story happens, and the friend who brought him. */
export class StoryCustomer {
  readonly id: number;
  readonly friendId: number;
  readonly story: Story = [];
  /** By the place of their steps. */
  private readonly bills: number[] = [];
  /**
   * Kept for corrections: a changed or moved bill is sent with the keys it was first saved with.
   */
  private readonly couponKeys: CouponKey[][] = [];
  /**
   * Ids of bills whose phone payment was launched and not yet followed up by payByPhone().
   */
  private readonly scanned = new Set<number>();
  /** What he heard when something wasn't possible. */
  refusal = '';

  constructor(readonly shop: StoryShop) {
    // The friend has to be saved first, since the customer's own record names him as referrer.
    this.friendId = this.ask('vx-mdm-saveCustomer', { userName: '介绍人' }).val;
    const main = { userName: '客人', referrerId: this.friendId };
    this.id = this.ask('vx-mdm-saveCustomer', main).val;
  }

  ask(method: string, form?: object) {
    return this.shop.tills[HERE].ask(method, form);
  }

  page = (place: number) => this.ask('vx-rofa-getBillFull', { id: this.bills[place] });

  /** Whether a sale lies there until a phone pays it. */
  waits(place: number) {
    const sale = find('sale', this.bills[place], SESSION) as Bill | undefined;
    return sale?.flag === 1 && isUnsold(sale);
  }

  purse = (traderId = this.id) =>
    this.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId });

  /** What he owes or has left on each of his bills. */
  openBills = () =>
    this.ask('vx-rofa-salesbill-openBills', { compId: this.id }).rows.map(
      ({ id, balance }: { id: number; balance: number }) => ({
        place: this.bills.indexOf(id),
        balance,
      }),
    ) as { place: number; balance: number }[];

  coupons(): CouponKey[] {
    const asked = { main: { compId: this.id }, details: [] };
    const { usableCoups } = this.ask('vx-rofa-salesbill-usableCoups', asked);
    return usableCoups.filter(({ coupId }: CouponKey) => coupId === this.shop.coupon);
  }

  /** Those that came with a sale. */
  couponsOf(place: number) {
    // A coupon counts when the page of the sale lists it and it is among the usable ones; one
    // missing from either is left out.
    const given = new Set(this.page(place).billGivenCoupons.map(({ id }: { id: number }) => id));
    return this.coupons().filter(({ mineId }) => given.has(mineId));
  }

  /** Says whether the step was possible. */
  live(step: Step | undefined): boolean {
    const place = this.story.length;
    const val = step && this.hasBillsFor(step) ? this.save(step, place) : undefined;
    this.story.push(val ? step : undefined);
    // A refused step still takes a place, with id 0, so later places keep their meaning and
    // hasBillsFor() turns down whatever names it.
    this.bills.push(val ?? 0);
    return Boolean(val);
  }

  private hasBillsFor({ of, couponOf, settles = [] }: Step) {
    // Place 0 is a real step, so only undefined is dropped here, not every falsy value.
    const named = [of, couponOf, ...settles].filter((place) => place !== undefined);
    return named.every((place) => this.bills[place]);
  }

  private save(step: Step, place: number) {
    const { does, of = -1, shopId } = step;
    if (does === 'cancel') {
      // A cancellation goes by the kind of step it ends, as METHODS pairs each way of saving with
      // its own way back. Cancellations, scans and phone payments have no entry there and can't be
      // cancelled.
      const ended = this.story[of]?.does;
      if (!ended || ended === 'cancel' || ended === 'scan' || ended === 'payByPhone') {
        return undefined;
      }
      const { securityCode } = this.shop;
      const form = { id: this.bills[of], securityCode, reclaimBenefits: true };
      return this.send(METHODS[ended][1], form, shopId);
    }
    if (does === 'scan') return this.scan(this.bills[of], shopId);
    if (does === 'payByPhone') return this.payByPhone(this.bills[of], shopId);
    const form = does === 'usePass' ? { id: this.bills[of], useTimes: 1 } : this.form(step, place);
    return this.send(METHODS[does][0], form, shopId);
  }

  /** He types his password, which may take him long. */
  private scan(billId: number, shopId: ShopId) {
    const scanned = { billId, payCode: '130000000000000001' };
    const { code } = this.shop.tills[shopId].post('vx-rofa-salesbill-launchMisOnlinePay', scanned);
    if (code !== 0) return undefined;
    this.scanned.add(billId);
    // The place of the scan gets the id of the bill itself. openBills() still names the bill's own
    // place, because indexOf finds the first.
    return billId;
  }

  private payByPhone(billId: number, shopId: ShopId) {
    // A scan made by an earlier step is used up here; without one, the payment is launched now.
    if (!this.scanned.has(billId) && !this.scan(billId, shopId)) return undefined;
    this.scanned.delete(billId);
    const { ask } = this.shop.tills[shopId];
    for (const _look of [1, 2]) ask('vx-rofa-salesbill-checkMisPayFlag', { billId });
    return billId;
  }

  /** The bill's id; nothing where it was refused. Who is asked goes on. */
  private send(method: string, form: object, shopId: ShopId): number | undefined {
    const { code, msg, data } = this.shop.tills[shopId].post(method, form);
    // The question comes back as msg and is sent again as the consent, with the rest of the form
    // unchanged.
    if (code === NEEDS_CONSENT) return this.send(method, { ...form, consent: msg }, shopId);
    if (code !== 0) this.refusal = msg ?? '';
    return data?.val;
  }

  /** What was typed, with the bills, lines and coupons of this customer. */
  private form({ does, of = -1, settles = [], couponOf, shopId, form = {} }: Step, place: number) {
    const { main, details = [], fin, ...parts } = form;
    // The typed main comes last and may overrule these defaults: moving a sale to another customer
    // works through its compId.
    const head = { hashKey: randomUUID(), shopId, compId: this.id, proDate: dateText(), ...main };
    const isChange = does === 'change' || does === 'moveToOther';
    const known = does === 'takeBack' || isChange ? this.page(of) : undefined;
    if (does === 'takeBack') {
      Object.assign(head, { srcType: BillRecordType.SaleReturnBill, relBillId: known?.main.id });
    }
    if (isChange) Object.assign(head, { id: known?.main.id, ver: known?.main.ver });
    // A return points to lines of the old bill, while a correction keeps the lines' own ids. Both
    // find them by position on the current page of that bill.
    const lineId = isChange ? 'id' : 'relBillDetId';
    // At most one coupon is spent, and none if that sale has no usable one left.
    const chosen = couponOf === undefined ? [] : this.couponsOf(couponOf).slice(0, 1);
    this.couponKeys[place] = isChange
      ? this.couponKeys[of]
      : chosen.map(({ coupId, mineId }) => ({ coupId, mineId }));
    return {
      isPend: 0,
      ...parts,
      main: head,
      details: details.map(({ line, ...typed }) =>
        known ? { ...typed, [lineId]: known.details[line].id } : typed,
      ),
      fin: { ...fin, verifyBillIds: settles.map((settled) => this.bills[settled]).join() },
      couponKeys: this.couponKeys[place],
    };
  }
}
