/*
 * Reads and saves shops, their order and their QR codes. A shop is one stored record, but the
 * client gets and sends it in three parts: extension, organisation and address. fullShop splits
 * the record by the two name lists and saveShop joins the parts again, so a new field of either
 * part must be added to its list.
 */
import { Features } from '../../src/core/Features';
import { withCaptions } from '../captions';
import { once } from '../once';
import { find, flag, get, insert, list, type Rec, records, update } from '../record';
import { allow, need } from '../rights';
import type { Form, Handler, Session } from '../session';
import { placesOf } from './login';

/** What belongs to the shop's record of this product; the rest describes it as an organisation. */
const EXTENSION = [
  ...['logoFileId', 'logoPrintFileId', 'qrContent1', 'jwCode', 'chainAuthFlag'],
  ...['shopArea', 'annualRent'],
];
const ADDRESS = ['detailAddr', 'houseNo', 'longitude', 'latitude'];

const pick = (record: Form, names: string[]) =>
  Object.fromEntries(names.filter((name) => name in record).map((name) => [name, record[name]]));

const fullShop: Handler = ({ id }, session) => {
  const [shop] = withCaptions([get('shop', id || session.shopId, session)], session);
  const captions = { vxCaption: shop.vxCaption, vxDocCaptions: shop.vxDocCaptions };
  const inParts = [...EXTENSION, ...ADDRESS];
  // Whatever neither list names ends up here, so a field missing from the lists is still
  // delivered, as part of the organisation.
  const org = Object.fromEntries(Object.entries(shop).filter(([name]) => !inParts.includes(name)));
  return {
    128: { ...pick(shop, EXTENSION), ...captions },
    org: { ...org, ...captions },
    address: pick(shop, ADDRESS),
  };
};

const saveShop: Handler = (form, session) => {
  need(Features.funcSetting.setting, session);
  const { org = {}, address = {}, 128: extension = {} } = form;
  const id = Number(org.id ?? form.id) || session.shopId;
  // Ids and captions are taken out of the form, so that neither identity nor derived texts are
  // written into the record.
  const { id: _id, shopId: _shop, vxCaption: _texts, vxDocCaptions: _pictures, ...fields } = org;
  // pick copies only names that are present, so a part the form leaves out adds nothing to the
  // change. The listed fields come last and win over fields of the same name in org.
  const changed = { ...fields, ...pick(extension, EXTENSION), ...pick(address, ADDRESS) };
  return { val: update('shop', id, changed, session).id };
};

const shopRow = (shop: Rec) => ({
  ...shop,
  spuGroups: '',
  joinedChain: 0,
  joinedLink: 0,
  vxCaption: { addr: shop.detailAddr, addrId: shop.detailAddr },
});

/** The shops in which the person may work, in all units. */
const ownShops: Handler = (_form, session) => {
  const { mobile } = get('hr_staff', session.userId, session);
  return {
    rows: placesOf(mobile).flatMap((place) => {
      // A place with shopIds '3,5' yields shops 3 and 5; one without shopIds falls back on its
      // single shopId. Ids that find no shop are dropped.
      const own = String(place.shopIds ?? place.shopId)
        .split(',')
        .flatMap((id) => find('shop', id, place) ?? []);
      const inUse = own.filter((shop) => shop.flag === 1).map(shopRow);
      // Captions are asked for with the unit of the place, because these shops may belong to
      // another unit than the session.
      return withCaptions(inUse, { ...session, unitId: place.unitId });
    }),
  };
};

const saveOrder: Handler = ({ list: ids = [] }, session) => {
  // The position in the list becomes the order, and an entry may be an id or an object with one:
  // [7, { id: 4 }] gives shop 7 order 0 and shop 4 order 1.
  for (const [showOrder, entry] of ids.entries()) {
    update('shop', Number(entry?.id ?? entry), { showOrder }, session);
  }
  return { val: ids.length };
};

const saveCode: Handler = ({ id, qrContent, docId, rem, shopId }, session) => {
  const fields = { qrContent, docId, rem, shopId: Number(shopId) || session.shopId };
  return {
    val: id
      ? update('shopQrcode', id, fields, session).id
      : insert('shopQrcode', fields, session).id,
  };
};

export default {
  'vx-mdm-org-getFull': fullShop,
  'vx-mdm-org-saveFull': allow(Features.funcSetting.setting, saveShop),
  'vx-mdm-org-shop-list': list('shop', {
    orderBy: 'showOrder',
    ignore: ['ignore', 'deviceNo', 'bdomainCode'],
    each: shopRow,
  }),
  'vx-mdm-org-shop-list-by-device': ownShops,
  'vx-mdm-shop-listInMultiUnitBySn': ownShops,
  'vx-mdm-org-shop-updateShowOrder': allow(Features.funcSetting.setting, saveOrder),
  'vx-mdm-org-shop-qrcode-findByShopId': ({ shopId }, session) => ({
    rows: withCaptions(
      records('shopQrcode', {}, session).filter((code) => code.shopId === Number(shopId)),
      session,
    ),
  }),
  'vx-mdm-org-shop-qrcode-save': allow(Features.funcSetting.setting, once(saveCode)),
  'vx-mdm-org-shop-qrcode-delete': allow(Features.funcSetting.setting, flag('shopQrcode', -1)),
  'vx-mdm-org-shop-qrcode-multiDelete': allow(Features.funcSetting.setting, flag('shopQrcode', -1)),
} satisfies Record<string, Handler>;

/** The names of a unit's shops by id. */
export const shopNames = (session: Session) =>
  new Map(records('shop', {}, session).map(({ id, name }) => [id, name as string]));
