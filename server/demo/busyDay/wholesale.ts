/*
 * Plays the trade between a wholesaler and the first shop, which are separate units on the same
 * server. Setting up joins the two and loads the wholesaler's goods and prices once; the returned
 * deeds then supply, order, send back and pay at random. Bills go into the shop's shared lists by
 * kind, so a deed whose kind has no bill yet does nothing. The seller is returned as well, because
 * the caller logs him in anew.
 */
import { BillRecordType } from '../../../src/bill/BillRecordType';
import type { SaleFormLine } from '../../../src/bill/saleForm';
import { round, times } from '../../../src/core/numbers/DecimalMath';
import { buyerAt, joinUpstream } from '../../chain/upstreams';
import type { Session } from '../../core/people/session';
import { transaction } from '../../core/records/db';
import { type Rec, records } from '../../core/records/record';
import { sendAsked } from '../../pages/wholesale/askedDeeds';
import { type BusyShop, FIRST, SCALE, sumOf, type Worker, workIn } from './busyShop';

const WHOLESALER: Session = {
  id: '',
  unitId: 3,
  shopId: 31,
  userId: 301,
  isBoss: true,
  origin: '',
};
/**
 * The spread takes over the remaining fields, so the buyer acts as a boss too, but in unit 1.
 */
const BUYER: Session = { ...WHOLESALER, unitId: 1, shopId: FIRST, userId: 101 };

/** What a wholesaler and the first shop do with each other; `takeIn` and `paySupplier` are the shop's part, too. */
export function wholesaleWork(shop: BusyShop) {
  const { random, owner, attempt, head, paid, pickOf, keep } = shop;
  const seller: Worker = workIn(WHOLESALER.shopId, '13800000031', WHOLESALER.unitId);
  const upstream = joinUpstream('link', WHOLESALER.unitId, [FIRST], BUYER);
  // Each side knows the other by its own id: suppId is the wholesaler in the shop's books, compId
  // below is the shop in the wholesaler's. They must not be swapped.
  const { suppId } = upstream;
  const { id: compId } = buyerAt(upstream, BUYER);
  const found = seller.ask('vx-dres-spu-list', { flags: '1', pageSize: 0 })
    .rows as Rec<'dres_style'>[];
  const prices = new Map(found.map(({ id, stdprice1 }) => [id, Number(stdprice1)]));
  const skus = seller.ask('vx-syncdata', { table: 'dres_style_detail' })
    .rows as Rec<'dres_style_detail'>[];

  const line = ({ tenantSpuId, colorId, sizeId }: Rec<'dres_style_detail'>, num: number) => {
    // A style without a listed price is supplied for 0.
    const price = prices.get(tenantSpuId) ?? 0;
    const money = round(times(price, num), SCALE);
    return { tenantSpuId, colorId, sizeId, num, price, realPrice: price, money };
  };

  function supplyForm(more: object = {}) {
    // Leaves room for three neighbouring items: with 10 of them the last start is 7, for places 7,
    // 8 and 9. Fewer than three would not do.
    const first = random.int(0, skus.length - 3);
    // A third quantity of -1 puts a returned piece on the same bill as the supplied goods.
    const details = [3, 2, random.pick([4, 1, -1])].map((num, place) =>
      line(skus[first + place], num),
    );
    const totalMoney = sumOf(details, 'money');
    const main = head(seller, { compId, totalMoney, totalNum: sumOf(details, 'num'), ...more });
    // Two times in three nothing is paid, so the shop comes to owe money, which settle can pay.
    const payways = paid(seller, random.pick([0, 0, totalMoney]));
    return { isPend: 0, main, details, payways, fin: {} };
  }

  const deeds = {
    supply() {
      const form = supplyForm();
      keep('supply', seller, form, attempt(seller, 'vx-rofa-saveBill', form));
    },
    correctSupply() {
      const bill = pickOf('supply');
      if (!bill) return;
      const { id } = bill;
      if (random.chance(0.3)) return void attempt(seller, 'vx-rofa-cancellationBill', { id });
      const { ver } = seller.ask('vx-rofa-getBillFull', { id }).main;
      // The corrected bill has new lines throughout and shares only id and version with the old
      // one.
      attempt(seller, 'vx-rofa-saveBill', supplyForm({ id, ver }));
    },
    /** The shop orders, and he sends what he has. */
    askWholesaler() {
      const { tenantSpuId: spuId, colorId, sizeId } = random.pick(skus);
      const details = [{ spuId, colorId, sizeId, num: random.int(1, 9) }];
      const reply = attempt(owner, 'vx-rofa-chain-askBill-save', { suppId, details });
      if (!reply) return;
      // 0 leaves the order open, 1 cancels it, and higher numbers let the wholesaler send the
      // goods.
      const fate = random.int(0, 3);
      if (fate === 1) attempt(owner, 'vx-rofa-chain-askBill-cancel', { id: reply.val });
      if (fate < 2) return;
      // The wholesaler has a record of his own for the order, found by the id that the shop got as
      // its twin.
      const [asked] = records('chainAskBill', { twinId: reply.val }, WHOLESALER);
      transaction(() => sendAsked(asked, WHOLESALER));
    },
    sendBackToWholesaler() {
      const bill = pickOf('takenIn');
      if (!bill) return;
      const bought = owner.ask('vx-rofa-loadOrderDetail', { id: bill.id })
        .details as SaleFormLine[];
      const { tenantSpuId, colorId, sizeId, price, realPrice } = random.pick(bought);
      const sku = { tenantSpuId, colorId, sizeId };
      // One piece goes back at the price at which it was bought, so the money is simply the
      // negative price.
      const details = [{ ...sku, num: -1, price, realPrice, money: -realPrice }];
      const origin = { srcType: BillRecordType.WrReturn, compId: suppId, totalMoney: -realPrice };
      const form = { isPend: 0, main: head(owner, origin), details, payways: [], fin: {} };
      keep('sentBack', owner, form, attempt(owner, 'vx-rofa-savePurchaseBill', form));
    },
    keepSentBack() {
      const bill = pickOf('sentBack');
      if (bill) attempt(owner, 'vx-rofa-cancelPurchaseBill', { id: bill.id });
    },
    /** The shop pays what it owes him, and he notes what he got. */
    settle() {
      const money = random.int(10, 300);
      const payment = { accountId: owner.accounts.银行卡, payCap: 1, payMoney: money };
      const isPaid = attempt(owner, 'vx-mdm-payForGiveMoney', {
        ...head(owner),
        compId: suppId,
        ...payment,
      });
      // If the shop's payment is refused, the wholesaler must not note any money either, or the
      // two books would differ.
      if (!isPaid) return;
      const main = { srcType: BillRecordType.CollectionBill, totalMoney: 0, compId };
      const payways = paid(seller, money);
      const form = { isPend: 0, main: head(seller, main), details: [], payways, fin: {} };
      attempt(seller, 'vx-rofa-saveBill', form);
    },
  };
  return { deeds, seller };
}
