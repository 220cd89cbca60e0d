/*
 * Serves the shops of a unit: one shop in full, the lists of shops, their order, and the codes
 * printed for them. A full shop is one stored record that is split into three parts for the page
 * and put together again from them on saving. Both lists build their rows with `shopRow` and sort
 * them by the order kept with the login account. Writing to a shop or its codes goes through
 * `needShops` with the ids concerned before anything is changed.
 */
import { Features } from '../../../src/core/rights/Features';
import type { Fields, NamedRecords } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { placesOf, shopsOf } from '../../core/people/authorizations';
import { needShops } from '../../core/people/giving';
import { allow, everybody, may, need } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { initials } from '../../core/places/pinyin';
import { isTimeZone, zoneOf } from '../../core/places/shopClock';
import { timeZones, zoneTitle } from '../../core/places/timeZones';
import { withCaptions } from '../../core/records/captions';
import { once } from '../../core/records/once';
import {
  find,
  flag,
  get,
  idsIn,
  insert,
  listRecords,
  type Rec,
  records,
  update,
} from '../../core/records/record';
import { findLogin, keepShopOrder } from '../../login/accounts';
import { accountOf } from '../../login/methods/login';
import { CARRIER, saveCarrier } from './carriers';

/** What belongs to the shop's record of this product; the rest describes it as an organisation. */
const EXTENSION = [
  'logoFileId',
  'logoPrintFileId',
  'qrContent1',
  'jwCode',
  'chainAuthFlag',
  'shopArea',
  'annualRent',
];
const ADDRESS = ['detailAddr', 'houseNo', 'longitude', 'latitude'];
/** What a form may say of the organisation. */
const ORGANISATION = ['name', 'telephone', 'contacts', 'remark', 'fileId', 'timeZone'];

/**
 * Names that the record lacks stay absent instead of becoming undefined, so a partial form yields
 * only the fields it really brought.
 */
const pick = (record: object, names: string[]) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => names.includes(name)));

/** What a shop costs is told to whoever may write it. */
const withoutRent = ({ annualRent, ...shop }: Rec<'shop'>, session: Session): Rec<'shop'> =>
  may(Features.funcSetting.setting, session) ? { ...shop, annualRent } : shop;

const fullShop: HandlerOf<'vx-mdm-org-getFull'> = ({ id }, session) => {
  // The rent is taken out before the record is split, so that no part of the answer can carry it
  // to somebody without the right.
  const own = withoutRent(get('shop', id || session.shopId, session), session);
  const [shop] = withCaptions([own], session);
  const captions = { vxCaption: shop.vxCaption, vxDocCaptions: shop.vxDocCaptions };
  // Whoever has the key of the attendance code signs in from anywhere.
  const inParts = [...EXTENSION, ...ADDRESS, 'attendanceKey'];
  // Whatever isn't named in `inParts` lands in `org`, so a new field of the shop shows up there
  // unless it is added to one of the lists.
  const org = Object.fromEntries(Object.entries(shop).filter(([name]) => !inParts.includes(name)));
  const timeZone = zoneOf({ unitId: shop.unitId, shopId: shop.id });
  const names = { addrId: shop.detailAddr ?? '', timeZone: zoneTitle(timeZone) };
  return {
    128: { ...pick(shop, EXTENSION), ...captions },
    org: { ...org, timeZone, ...captions, vxCaption: { ...shop.vxCaption, ...names } },
    address: pick(shop, ADDRESS),
  };
};

/**
 * An id that is missing, empty, 0 or not a number means the session's own shop.
 */
const shopOf = ({ id }: Fields<'id'>, { unitId, shopId }: Session) => ({
  unitId,
  shopId: Number(id) || shopId,
});

/**
 * Carriers are saved by the same method as shops; only `orgType` tells them apart.
 */
const saveOrganisation: HandlerOf<'vx-mdm-org-saveFull'> = (form, session) => {
  if (form.org?.orgType === CARRIER) return saveCarrier(form, session);
  return saveShop(form, session);
};

const saveShop: HandlerOf<'vx-mdm-org-saveFull'> = (form, session) => {
  need(Features.funcSetting.setting, session);
  const { org = {}, address = {}, 128: extension = {} } = form;
  // `form.id` counts only where `org.id` is null or missing. If the result isn't a usable number,
  // or is 0, the session's shop is meant.
  const id = Number(org.id ?? form.id) || session.shopId;
  needShops([id], session);
  // The lists of names decide what a form can write. `attendanceKey` is in none of them, so it
  // can't be changed this way.
  const fields = pick(org, ORGANISATION);
  // A form without a name leaves the name alone, while one of nothing but blanks is refused. The
  // derived `namePy` and `nameShort` are renewed together with it, or they would go on showing the
  // old name.
  if (fields.name !== undefined) {
    fields.name = String(fields.name).trim() || refuse('请输入店铺名称');
    fields.namePy = initials(fields.name);
    // Nobody types it.
    fields.nameShort = fields.name;
  }
  // Only a zone that differs from the one in force is stored. If the shop counts as
  // America/New_York and the form sends just that, the field is dropped and the record keeps what
  // it had.
  if (fields.timeZone !== undefined && !isTimeZone(fields.timeZone)) refuse('时区不正确');
  // As the page showed it: nobody has chosen it, and a device may still tell where the shop stands.
  if (fields.timeZone === zoneOf({ unitId: session.unitId, shopId: id })) delete fields.timeZone;
  const changed = { ...fields, ...pick(extension, EXTENSION), ...pick(address, ADDRESS) };
  return { val: update('shop', id, changed, session).id };
};

/**
 * Rows of a list never carry the key or the rent, whatever rights the person has; `fullShop` shows
 * the rent to those who may change settings.
 */
const withoutKeys = ({ attendanceKey: _key, annualRent: _rent, ...shop }: Rec<'shop'>) => shop;

/** Whether a shop belongs to a chain, or is linked to a wholesaler. */
const hasUpstream = (type: 'chain' | 'link', { id, unitId }: Rec<'shop'>, session: Session) =>
  records('upstream', { flag: 1, type }, { ...session, unitId }).some(({ shopIds }) =>
    shopIds.includes(id),
  );

/**
 * The links are looked up in the record's own unit, not the session's, because `ownShops` passes
 * shops of other units too.
 */
const shopRow = (record: Rec<'shop'>, session: Session) => ({
  spuGroups: '',
  ...withoutKeys(record),
  joinedChain: hasUpstream('chain', record, session) ? 1 : 0,
  joinedLink: hasUpstream('link', record, session) ? 1 : 0,
  vxCaption: { addr: record.detailAddr, addrId: record.detailAddr },
});

/** In the order that the person has given them; new ones come last. */
function inOwnOrder<T extends Fields<'id' | 'vxCaption'>>(shops: T[], session: Session) {
  const { shopOrder = [] } = findLogin(accountOf(session));
  const place = new Map(shopOrder.map((id, index) => [id, index]));
  // Shops without a place share the number just after the last one, and the stable sort leaves
  // them as they came. With the order [7, 3], the shops 3, 5, 7 get the places 1, 2, 0 and come
  // out as 7, 3, 5.
  const placeOf = ({ id }: T) => place.get(id) ?? shopOrder.length;
  return shops.toSorted((a, b) => placeOf(a) - placeOf(b));
}

/** The shops in which the person may work, in all units. */
const ownShops: Handler = (_form, session) => {
  const shops = placesOf(accountOf(session)).flatMap((place) => {
    // Ids for which no shop is found drop out here, since `flatMap` swallows the empty list.
    const own: Rec<'shop'>[] = shopsOf(place).flatMap((id) => find('shop', id, place) ?? []);
    const inUse = own
      .filter(({ flag: state }) => state === 1)
      .map((shop) => shopRow(shop, session));
    // Captions are made unit by unit, with the unit of the place put into the session; the sorting
    // waits until the shops of all units are together.
    return withCaptions(inUse, { ...session, unitId: place.unitId });
  });
  return { rows: inOwnOrder(shops, session) };
};

const allShops: HandlerOf<'vx-mdm-org-shop-list'> = (form, session) => {
  const found = listRecords('shop', form, session, {
    orderBy: 'showOrder',
    ignore: ['ignore', 'deviceNo', 'bdomainCode'],
    each: (shop) => shopRow(shop, session),
  });
  // Sorts just the rows that `listRecords` returned; the other fields of its answer pass
  // unchanged.
  return { ...found, rows: inOwnOrder(found.rows, session) };
};

/** The order belongs to the account: it holds in all of its units and on all of its devices. */
const saveOrder: HandlerOf<'vx-mdm-org-shop-updateShowOrder'> = ({ list: shops = [] }, session) => {
  keepShopOrder(
    findLogin(accountOf(session)),
    shops.map((shop) => Number(shop?.shopId)),
  );
  return { val: shops.length };
};

/**
 * Takes the shops from the stored codes, not from the form, so a form can't name another shop to
 * get past `needShops`.
 */
const shopsOfCodes = (form: NamedRecords, session: Session) =>
  idsIn(form).map((id) => get('shopQrcode', id, session).shopId);

const saveCode: HandlerOf<'vx-mdm-org-shop-qrcode-save'> = (
  { id, qrContent, docId, rem, shopId },
  session,
) => {
  const fields = { qrContent, docId, rem, shopId: Number(shopId) || session.shopId };
  // Moving a code from shop 3 to shop 5 needs both: the one it is to belong to and the one it
  // belongs to now. A new code needs only the first.
  needShops([fields.shopId, ...(id ? shopsOfCodes({ id }, session) : [])], session);
  return {
    val: id
      ? update('shopQrcode', id, fields, session).id
      : insert('shopQrcode', fields, session).id,
  };
};

const deleteCodes = allow(Features.funcSetting.setting, (form, session) => {
  // Has to run before the codes are flagged, and covers the shop of each code when several are
  // deleted at once.
  needShops(shopsOfCodes(form, session), session);
  return flag('shopQrcode', -1)(form, session);
});

export default {
  'vx-mdm-org-getFull': fullShop,
  'vx-mdm-org-timeZone-list': (form, session) => ({
    rows: timeZones(zoneOf(shopOf(form, session))),
  }),
  'vx-mdm-org-saveFull': allow(Features.funcSetting.setting, saveOrganisation),
  'vx-mdm-org-shop-list': allShops,
  'vx-mdm-org-shop-list-by-device': ownShops,
  'vx-mdm-shop-listInMultiUnitBySn': ownShops,
  'vx-mdm-org-shop-updateShowOrder': allow(everybody, saveOrder),
  'vx-mdm-org-shop-qrcode-findByShopId': ({ shopId }, session) => ({
    rows: withCaptions(
      records('shopQrcode', {}, session).filter((code) => code.shopId === Number(shopId)),
      session,
    ),
  }),
  'vx-mdm-org-shop-qrcode-save': allow(Features.funcSetting.setting, once(saveCode)),
  'vx-mdm-org-shop-qrcode-delete': deleteCodes,
  'vx-mdm-org-shop-qrcode-multiDelete': deleteCodes,
} satisfies Handlers;

/** The names of a unit's shops by id. */
export const shopNames = (session: Session) =>
  new Map(records('shop', {}, session).map(({ id, name }) => [id, name as string]));
