/*
 * Draws a supplier's bill as a ticket picture for its buyer. The bill is looked up among the sales
 * to that buyer, written as markup row by row and then drawn. The code at the foot holds an
 * address made from the seller's unit and the bill id.
 */
import { LanguageType } from '../../src/print/LanguageType';
import { paperPictures } from '../../src/print/paper/drawing';
import { escaped, markupOf } from '../../src/print/paper/markup';
import { salesToBuyer } from '../chain/wholesale';
import { linkTo } from '../core/people/customerLinks';
import type { Session } from '../core/people/session';
import { currencyOf } from '../core/places/currencies';
import { get } from '../core/records/record';
import { visitorAddress } from '../core/visitorAddress';

const WIDTH = 42;

/** What the code on a ticket says: scanners read the bill from it, browsers show it. */
export function ticketAddress(billId: number, seller: Session) {
  const { uniCode } = get('unit', seller.unitId, seller);
  const bill = `sn=${uniCode}&epid=${seller.unitId}&billid=${billId}`;
  const link = linkTo('sale', billId);
  // `pk` has to stay last: billNamedBy takes the digits that end the address, so bill 7 must end
  // in `pk=7`.
  return visitorAddress(seller, `/web/eTicket?ticket=${link}&${bill}&pk=${billId}`);
}

/** A supplier's ticket as his till prints it for a buyer: its code says which bill it is. */
export function ticketPaper(billId: number, buyer: Session) {
  const [bill] = salesToBuyer({ billId }, buyer);
  // A bill that isn't among the sales to this buyer gives an empty text.
  if (!bill) return '';
  const lines = bill.lines().map(({ dresCode, dresName, vxCaption, num, money }) => {
    const name = [dresCode, dresName, vxCaption.colorId, vxCaption.sizeId].join(' ');
    return `${escaped(name)} | ${num} | ${money}`;
  });
  const unit = currencyOf(bill.seller)?.unit;
  // Goods of 100 with 130 due print both sums; when they are equal the second row is left out. The
  // buyer's session gets the seller's unitId, or the code would name the buyer's unit.
  const markup = [
    `^^${escaped(bill.seller.name)}`,
    `${bill.billNo} | ${escaped(bill.proDate)}`,
    '-',
    '{width:*,5,9}',
    ...lines,
    '{width:auto}',
    '-',
    `合计${bill.totalNum}件 | ${bill.goodsMoney}${unit}`,
    ...(bill.totalMoney === bill.goodsMoney
      ? []
      : [`应付（含核销往单） | ${bill.totalMoney}${unit}`]),
    `{code:${ticketAddress(billId, { ...buyer, unitId: bill.seller.unitId })};option:qrcode,5,M}`,
  ].join('\n');
  const paper = { language: LanguageType.ZH, width: WIDTH, pause: 0 };
  return paperPictures(markupOf(paper, [markup]))[0];
}
