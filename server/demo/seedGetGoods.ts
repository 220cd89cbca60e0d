/*
 * Prepares the trade between a shop and its wholesalers. `seedGetGoods` adds a person who only
 * buys and gives the wholesaler's styles more pictures, while `seedTradeInGot` sells part of what
 * was delivered and makes the shop a customer of a second wholesaler. The sales are built from
 * purchase bills already in stock, so those deliveries must have been taken in before.
 */
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { PayTypes } from '../../src/bill/PayTypes';
import { linesOf } from '../bill/billLines';
import { callAs } from '../call';
import { initials } from '../core/places/pinyin';
import { sum } from '../core/records/amounts';
import { annotate, dateText, get, insert, type Rec, records } from '../core/records/record';
import { makeStaff, type Unit } from './seedUnit';
import { sellToBuyer } from './seedWholesaler';

const MOST_PICTURES = 4;

/** Each of a wholesaler's styles is shown in the colours of the next ones too. */
function takeMorePictures({ session }: Unit) {
  const styles = records('dres_style', { flag: 1 }, session);
  // A picture's name ends in its colour, after the last hyphen. This reads single names, so the
  // function should run once: afterwards `docId` is a list joined by commas.
  const colors = styles.map(({ docId }) => String(docId).split('-').at(-1));
  for (const [index, { id, docId }] of styles.entries()) {
    const shape = String(docId).split('-')[1];
    // One to three more pictures, so four with the style's own. The style at index 2 gets the
    // colours of styles 3, 4 and 5, and the remainder lets the last styles go on with the first.
    const others = Array.from(
      { length: 1 + (index % (MOST_PICTURES - 1)) },
      (_, step) => `goods-${shape}-${colors[(index + step + 1) % colors.length]}`,
    );
    annotate('dres_style', id, { docId: [docId, ...others].join() }, session);
  }
}

/** Somebody who only buys from wholesalers, and what these show of their goods. */
export function seedGetGoods(
  buyer: Unit,
  wholesaler: Unit,
  role: Rec<'role'>,
  passwordHash: string,
) {
  // One shop at most, even if the buyer has several.
  const shops = buyer.shops.slice(0, 1);
  const person = { id: 113, name: '方圆', mobile: '13800000013', role, shops };
  makeStaff(buyer, [{ ...person, extProps: { freeFlag: 1 } }], passwordHash);
  takeMorePictures(wholesaler);
}

const SOLD_AFTER_DAYS = 50;
const MOST_SOLD = 2;

/** Of each delivery of the linked wholesaler that is in stock, some pieces have found their customer. */
function sellWhatCame({ session, shops: [{ id: shopId }] }: Unit) {
  const [account] = records('account', { chanId: AccountsTypes.CASH, shopId, flag: 1 }, session);
  const came = records('purchase', { srcType: BillRecordType.WrStockIn, flag: 1 }, session);
  for (const [place, { id, proDate }] of came.entries()) {
    const day = new Date(proDate);
    // `setDate` carries days beyond the end of the month into the following ones.
    day.setDate(day.getDate() + SOLD_AFTER_DAYS);
    const details = linesOf(id).map(({ tenantSpuId, colorId, sizeId, num }, index) => {
      const price = get('dres_style', tenantSpuId, session).stdprice1 as number;
      // Alternates between one and two pieces along the lines, but never sells more than arrived:
      // a line of one piece stays at one.
      const sold = Math.min(num, 1 + ((index + place) % MOST_SOLD));
      const sku = { tenantSpuId, colorId, sizeId };
      return { ...sku, num: sold, price, realPrice: price, money: price * sold };
    });
    const totalMoney = sum(details.map(({ money }) => money));
    const payway = { typeId: PayTypes[AccountsTypes.CASH], accountId: account.id };
    // Paid in full in cash, hence the balance of 0. The key names the purchase, so each delivery
    // has its own sale.
    const { code, msg } = callAs(session, 'vx-rofa-saveBill', {
      isPend: 0,
      details,
      fin: { balance: 0 },
      payways: [{ ...payway, money: totalMoney, payFlag: 1, tallyType: 1 }],
      main: { hashKey: `sold of ${id}`, shopId, proDate: dateText(day), totalMoney },
    });
    if (code) throw new Error(msg);
  }
}

const MONTHS_WITHOUT_NAME = 3;

/** Goods that came and were sold, and a second wholesaler, who stands for none of the shop's own suppliers. */
export function seedTradeInGot(buyer: Unit, second: Unit) {
  sellWhatCame(buyer);
  const { unitId: buyerUnitId, shopId: buyerShopId } = buyer.session;
  const userName = '木子服饰';
  // `buyerUnitId` and `buyerShopId` tie this customer of the wholesaler to the buyer's own
  // business and shop.
  const customer = insert(
    'sc_user_cust',
    { userName, namePy: initials(userName), traderKind: 2, buyerUnitId, buyerShopId },
    second.session,
  );
  sellToBuyer(second, customer, MONTHS_WITHOUT_NAME);
}
