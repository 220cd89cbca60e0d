/*
 * Gives the buyer paper tickets, a list of businesses that offer receipts, and fresh trade with
 * the seller: an order delivered in part, a debt settled by a later sale, and two parcels.
 * seedTickets first stores the photographed tickets and the offers under the buyer's session, then
 * lets trade save bills through the API under the seller's. Last it reads the customer's sales
 * back and marks the old ones as done, so sales made earlier by the caller are covered too. Dates
 * count back from the moment of the run.
 */
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { PayTypes } from '../../src/bill/PayTypes';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { callAs } from '../call';
import type { Session } from '../core/people/session';
import { dateText, insert, type Rec, records, roundMoney } from '../core/records/record';
import { TICKET } from '../purchase/receipts';
import type { Unit } from './seedUnit';

const DAY_MS = 24 * 60 * 60 * 1000;
/** What came earlier is in stock; whoever checks the goods of three months finds nothing of it there. */
const OPEN_DAYS = 125;

const dayBefore = (days: number) => dateText(new Date(Date.now() - days * DAY_MS));

/** Who offers receipts beside the wholesaler: nothing was bought from them yet. */
const OTHERS: [name: string, address: string, logo: string, isSubscribed: boolean][] = [
  ['云裳女装批发', '广州市越秀区站西路28号2楼', 'goods-dress-eab6c0', true],
  ['蓝石牛仔工厂店', '佛山市顺德区均安镇牛仔城A座106', 'goods-trousers-4f719c', false],
  ['棉语童装', '湖州市织里镇童装商城C区512', 'goods-top-d9a441', false],
];

/**
 * The second field is a place in the buyer's list of suppliers, not an id. Places go up to 3, so
 * the buyer needs at least four suppliers with flag 1 before this runs.
 */
const TICKETS: [daysAgo: number, supplier: number, num: number, money: number, rem: string][] = [
  [1, 0, 46, 3180, '上午到货，少一件L码'],
  [4, 1, 30, 2150, ''],
  [9, 2, 24, 1896, '吊牌另寄'],
  [16, 0, 60, 4320, '换季补货'],
  [27, 3, 18, 1242, ''],
];

function photograph({ session }: Unit) {
  const suppliers = records('sc_org_supp', { flag: 1 }, session);
  for (const [index, [daysAgo, place, totalNum, totalMoney, rem]] of TICKETS.entries()) {
    const suppId = suppliers[place].id;
    // The fourth ticket has two pages, stored as one joined string: ticket-41,ticket-42. The
    // others have one, such as ticket-11.
    const pages = index === 3 ? 2 : 1;
    const docId = Array.from({ length: pages }, (_, page) => `ticket-${index + 1}${page + 1}`);
    // Tickets of 9, 16 and 27 days ago count as stored, those of 1 and 4 days as open.
    const flag = daysAgo > 5 ? TICKET.stored : TICKET.open;
    const createdDate = `${dayBefore(daysAgo)} 10:${20 + index}:00`;
    const ticket = { suppId, docId: docId.join(), rem, totalNum, totalMoney, flag, createdDate };
    insert('ticketAlbum', ticket, session);
  }
}

const TRACES = [
  ['【杭州市】快件已到达 杭州转运中心', '18:42:10'],
  ['【杭州市】四季青营业部 已揽收', '16:05:33'],
];

/**
 * The parcel is saved by the seller but carries the buyer's unit id. Fields in parcel are spread
 * last, so they win over those set here.
 */
function send(
  billId: number,
  daysAgo: number,
  buyer: Unit,
  seller: Session,
  parcel: Partial<Rec<'parcel'>>,
) {
  const traces = TRACES.map(([acceptStation, time]) => ({
    acceptStation,
    acceptTime: `${dayBefore(daysAgo)} ${time}`,
  }));
  const buyerUnitId = buyer.session.unitId;
  insert('parcel', { billId, buyerUnitId, traces, ...parcel }, seller);
}

interface More {
  main?: object;
  fin?: object;
  paid?: number;
  /** Earlier debts that are paid along. */
  verified?: number;
}

/** An order of which a part has come, and a sale with which an earlier debt was paid. */
function trade(buyer: Unit, { session, shops: [shop] }: Unit, customer: Rec<'sc_user_cust'>) {
  // Two different SKUs are needed. The price comes from the style of the first one and is used for
  // the lines of both.
  const [sku, other] = records('dres_style_detail', {}, session);
  const price = records('dres_style', { id: sku.tenantSpuId }, session)[0].stdprice1 as number;
  const [bank] = records('account', { chanId: AccountsTypes.CARD }, session);
  const line = (
    num: number,
    { tenantSpuId, colorId, sizeId }: Rec<'dres_style_detail'>,
    more?: { relBillDetId: number },
  ) => ({
    tenantSpuId,
    colorId,
    sizeId,
    num,
    price,
    realPrice: price,
    money: price * num,
    ...more,
  });
  // Saves one bill or order through the API and returns its id. Fields in main and fin override
  // the defaults built here, and without a payment the payways stay empty.
  const save = (apiKey: string, daysAgo: number, details: SaleFormLine[], more: More = {}) => {
    const { main, paid = 0, verified = 0, fin } = more;
    // The sum starts from the earlier debt, so the total is the goods plus what is paid along with
    // them.
    const totalMoney = roundMoney(details.reduce((sum, { money }) => sum + money, verified));
    const payway = { typeId: PayTypes[AccountsTypes.CARD], accountId: bank.id, money: paid };
    const reply = callAs(session, apiKey, {
      isPend: 0,
      main: {
        hashKey: `receipt ${apiKey} ${daysAgo}`,
        shopId: shop.id,
        compId: customer.id,
        proDate: dayBefore(daysAgo),
        totalMoney,
        ...main,
      },
      details,
      payways: paid ? [{ ...payway, payFlag: 1, tallyType: 1 }] : [],
      fin: { balance: roundMoney(paid - totalMoney), ...fin },
    });
    // A refused bill stops the seeding here, since later steps build on the returned id.
    if (reply.code) throw new Error(reply.msg);
    return reply.data.val as number;
  };

  // No two saves share both API key and days, so their hash keys differ. Keep it so when adding
  // another.
  const order = save('vx-rofa-saveSaleOrder', 6, [line(20, sku), line(10, other)]);
  // The ids of the order's lines are not in the reply to saving, so they are loaded before a
  // delivery can point at one.
  const lines = callAs(session, 'vx-rofa-loadOrderDetails', { id: order }).data.details;
  // Delivers 12 of the 20 ordered pieces of the first SKU; 8 of it and the 10 of the other remain
  // to come.
  const delivery = save('vx-rofa-saveBill', 3, [line(12, sku, { relBillDetId: lines[0].id })], {
    main: { srcType: BillRecordType.OrderBill, relBillId: order },
  });
  // Nothing is paid, so the balance is minus five times the price. It must be saved before the
  // settling sale, which names its id.
  const debt = save('vx-rofa-saveBill', 8, [line(5, other)]);
  const owed = price * 5;
  // At a price of 100, six pieces less one returned make 500. With the debt of 500 the total is
  // 1000, and 1000 is paid, so the balance is 0 while verifyMoney is -500.
  const settling = save('vx-rofa-saveBill', 1, [line(6, sku), line(-1, other)], {
    verified: owed,
    paid: owed + price * 5,
    fin: { verifyBillIds: String(debt), verifyMoney: -owed },
  });
  const carrier = { logisCompName: '顺丰速运', waybillNo: 'SF1409983127765' };
  send(delivery, 2, buyer, session, carrier);
  // This carrier asks for whom it is.
  const guarded = {
    logisCompName: '中通快递',
    waybillNo: '78902211450',
    receiverPhone: '13800000001',
  };
  send(settling, 1, buyer, session, guarded);
}

/** Tickets and receipts of suppliers, in the ways in which they reach a shop. */
export function seedTickets(
  buyer: Unit,
  seller: Unit,
  name: string,
  customer: Rec<'sc_user_cust'>,
) {
  const { session } = buyer;
  photograph(buyer);
  // The seller is listed with its real uniCode; the others get QL9010, QL9020 and QL9030.
  const offers = [
    [name, '杭州市上城区四季青A区318', 'goods-coat-b98d62', true, seller.uniCode] as const,
    ...OTHERS.map((other, index) => [...other, `QL90${index + 1}0`] as const),
  ];
  for (const [suppShopName, suppShopAddr, logoDocId, isSubscribed, sn] of offers) {
    const flag = isSubscribed ? 1 : 0;
    insert('receiptSupp', { suppShopName, suppShopAddr, logoDocId, sn, flag }, session);
  }
  trade(buyer, seller, customer);
  // Read after trade, so its bills are in the list as well, but they are too recent for the test
  // below.
  const sales = records('sale', { compId: customer.id, flag: 1 }, seller.session);
  for (const { id: billId, proDate } of sales) {
    if (proDate < dayBefore(OPEN_DAYS)) insert('receiptDone', { billId }, session);
  }
}
