import { isBossRecord } from '../../src/core/rights/isBossRecord';
import { saveParam } from '../core/params';
import { authorizationOf, authorize, bossGrant } from '../core/people/authorizations';
import { type Form, ownerOfShop, type Session } from '../core/people/session';
import { initials } from '../core/places/pinyin';
import { atShop } from '../core/places/shopClock';
import { transaction } from '../core/records/db';
import { freeId, insert, records, update } from '../core/records/record';
import { isKnownIn, shareStyle } from '../goods/styleShops';
import { AMONG_SHOPS } from '../staff/demoPositions';

/** Its own business; others that a demonstration plays beside it have their shops. */
const UNIT = { unitId: 1 };

function letClerksExchangeGoods(session: Session) {
  for (const { id, code, funcs } of records('role', {}, session)) {
    if (code !== 'clerk') continue;
    const added = AMONG_SHOPS.filter((right) => !funcs.some((known: Form) => known.id === right));
    update('role', id, { funcs: [...funcs, ...added.map((right) => ({ id: right }))] }, session);
  }
}

function makeShop(name: string) {
  const shops = records('shop', {}, ownerOfShop(UNIT));
  if (shops.some((shop) => shop.name === name)) return;
  const [first] = shops;
  const session = ownerOfShop({ ...UNIT, shopId: first.id });
  const { mobile, cardId, timeZone } = first;
  const id = freeId();
  const names = { name, nameShort: name, namePy: initials(name) };
  const rest = { telephone: '', detailAddr: '', fileId: '', logoFileId: '' };
  const place = { shopId: id, showOrder: shops.length, mobile, cardId, timeZone };
  insert('shop', { id, ...names, ...rest, ...place }, session);
  for (const account of records('account', { shopId: first.id, flag: 1 }, session)) {
    // Payments by scan come to one account, for which a bank has accepted the shop.
    if (account.onlineFlag) continue;
    const { name: called, acctType, chanId, showOrder, defaultFlag, printFlag, payCap } = account;
    const flags = { defaultFlag, printFlag, payCap, onlineFlag: 0 };
    const kind = { name: called, acctType, chanId, showOrder, rem: '' };
    insert('account', { shopId: id, ...kind, ...flags }, session);
  }
  for (const { code, val } of records('param', { owner: 'shop', ownerId: first.id }, session)) {
    saveParam('shop', id, code, val, session);
  }
  // Until now, whoever made goods had no other shop to share them with.
  for (const style of records('dres_style', {}, session)) {
    if (isKnownIn(style, first.id)) shareStyle(style, [id], session);
  }
  if (shops.length === 1) {
    letClerksExchangeGoods(session);
    // As long as there was one shop, nobody left others out of an offer.
    for (const offer of records('activity', { flag: 1 }, session)) {
      update('activity', offer.id, { shopIds: '-1' }, session);
    }
  }
  for (const staff of records('hr_staff', { flag: 1 }, session)) {
    const known = authorizationOf(staff.id, session);
    if (!known || !isBossRecord(staff)) continue;
    authorize({ staff, account: known.account, ...bossGrant(session) }, session);
  }
}

/**
 * Opens another shop, with goods, accounts and settings like the first one's, and by its clock. One of this name that is
 * there stays as it is.
 */
export const addShop = (name: string) =>
  transaction(() => atShop(ownerOfShop(UNIT), () => makeShop(name)));
