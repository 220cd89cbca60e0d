import { Generals } from '../../src/core/rights/Generals';
import type { WholesaleBill } from '../chain/wholesale';
import { maySee } from '../core/people/rights';
import { type Handler, refuse, type Session } from '../core/people/session';
import { pictureVariants } from '../core/records/captions';
import { find, records } from '../core/records/record';

const MONEY = ['totalMoney', 'totalSum'];
const NAMES = ['mpErpName', 'mpErpAvatar', 'shopName', 'address', 'suppName', 'vxCaption'];

/** As the person may see it: what goods cost and who supplies them is told to some only. */
export function seen(row: object, session: Session) {
  const hidden = [
    ...(maySee(Generals.purprice, session) ? [] : MONEY),
    ...(maySee(Generals.provider, session) ? [] : NAMES),
  ];
  if (!hidden.length) return row;
  return Object.fromEntries(Object.entries(row).filter(([name]) => !hidden.includes(name)));
}

export const listOf = (all: unknown[], shown: object[], sum: object, session: Session) => ({
  count: all.length,
  dataList: shown.map((row) => seen(row, session)),
  sum: seen(sum, session),
});

export const logoOf = ({ uniCode, unitId, shopId }: WholesaleBill['seller'], session: Session) => {
  const [receipts] = records('receiptSupp', { sn: uniCode }, session);
  const docId = receipts?.logoDocId || find('shop', shopId, { unitId })?.logoFileId;
  return pictureVariants(docId, session)[0]?.h360[0] ?? '';
};

/** A method about one supplier: without his name it would be about all of them. */
export const ofOne =
  (name: string, handler: Handler): Handler =>
  (form, session) =>
    form[name] ? handler(form, session) : refuse('请选择供应商');
