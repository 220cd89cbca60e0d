import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import type { WholesaleBill } from '../../chain/wholesale';
import { pageToken } from '../../core/people/pageTokens';
import { allow, maySee } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session } from '../../core/people/session';
import { pictureVariants } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { find, records, roundMoney } from '../../core/records/record';
import { allStyles } from '../../goods/styleFilter';
import { ownSuppliers } from '../../purchase/receipts';
import {
  boughtFrom,
  groupedBy,
  isOrder,
  shownPart,
  styleOfSeller,
  stylesOn,
  sumsOf,
  tradeWith,
  wordsIn,
} from '../boughtGoods';

/*
 * The platform on which wholesalers show their buyers what they sold them. It has an address and sessions
 * of its own, and knows whose bills somebody may read by the session alone.
 */

const MONEY = ['totalMoney', 'totalSum'];
const NAMES = ['mpErpName', 'mpErpAvatar', 'shopName', 'address', 'suppName', 'vxCaption'];

/** As the person may see it: what goods cost and who supplies them is told to some only. */
function seen(row: Form, session: Session): Form {
  const hidden = [
    ...(maySee(Generals.purprice, session) ? [] : MONEY),
    ...(maySee(Generals.provider, session) ? [] : NAMES),
  ];
  if (!hidden.length) return row;
  return Object.fromEntries(Object.entries(row).filter(([name]) => !hidden.includes(name)));
}

const listOf = (all: Form[], shown: Form[], sum: Form, session: Session) => ({
  count: all.length,
  dataList: shown.map((row) => seen(row, session)),
  sum: seen(sum, session),
});

// --- Suppliers --------------------------------------------------------------------------------------

const logoOf = ({ uniCode, unitId, shopId }: WholesaleBill['seller'], session: Session) => {
  const [receipts] = records('receiptSupp', { sn: uniCode }, session);
  const docId = receipts?.logoDocId || find('shop', shopId, { unitId })?.logoFileId;
  return pictureVariants(docId, session)[0]?.h360[0] ?? '';
};

/** A supplier's shop with everything by which other methods know it, and what it sold. */
function shopRow(bills: WholesaleBill[], session: Session): Form {
  const [{ seller, buyerId }] = bills;
  const { unitId, uniCode, shopId, name, shopName } = seller;
  const own = ownSuppliers(session).get(uniCode);
  return {
    mpErpId: shopId,
    mpErpName: name,
    mpErpAvatar: logoOf(seller, session),
    shopName,
    address: find('shop', shopId, { unitId })?.detailAddr ?? '',
    shopid: shopId,
    epid: unitId,
    sn: uniCode,
    dwIds: String(buyerId),
    suppShopId: shopId,
    suppEpid: unitId,
    suppSn: uniCode,
    suppId: own?.id ?? 0,
    suppName: own?.name ?? '',
    ...sumsOf(bills.filter((bill) => !isOrder(bill))),
  };
}

const listShops: Handler = (form, session) => {
  const shops = groupedBy(tradeWith({}, session), ({ seller }) => seller.shopId);
  const words = wordsIn(form);
  const all = [...shops.values()]
    .map((bills) => shopRow(bills, session))
    .filter(({ mpErpName, shopName, suppName }) => {
      const text = `${mpErpName} ${shopName} ${suppName}`.toLowerCase();
      return !maySee(Generals.provider, session) || words.every((word) => text.includes(word));
    });
  const sumUp = (name: string) => roundMoney(all.reduce((total, row) => total + row[name], 0));
  const sum = Object.fromEntries(
    ['billCount', 'totalNum', 'totalSum'].map((name) => [name, sumUp(name)]),
  );
  return listOf(all, shownPart(all, form), sum, session);
};

/** A method about one supplier: without his name it would be about all of them. */
const ofOne =
  (name: string, handler: Handler): Handler =>
  (form, session) =>
    form[name] ? handler(form, session) : refuse('请选择供应商');

const shopData: Handler = (form, session) => {
  const bills = tradeWith({ mpErpId: form.mpErpId }, session);
  return bills.length ? seen(shopRow(bills, session), session) : {};
};

const shopSums: Handler = (form, session) =>
  seen(sumsOf(boughtFrom({ mpErpId: form.mpErpId }, session)), session);

// --- Bills ------------------------------------------------------------------------------------------

const listBills: Handler = (form, session) => {
  const { shopid, epid, sn } = form;
  const all = boughtFrom({ shopid, epid, sn }, session);
  const suppliers = ownSuppliers(session);
  const shown = shownPart(all, form).map(({ seller, ...bill }) => {
    const { id, billNo, proDate, type, rem, totalNum, goodsMoney } = bill;
    const suppId = suppliers.get(seller.uniCode)?.name ?? seller.name;
    return {
      billId: id,
      billNo,
      prodate: proDate,
      type,
      rem,
      totalNum,
      totalMoney: goodsMoney,
      shopName: seller.shopName,
      epid: seller.unitId,
      sn: seller.uniCode,
      vxCaption: { suppId, shopId: seller.shopName },
    };
  });
  return listOf(all, shown, sumsOf(all), session);
};

const DAYS_SHOWN = 7;

const dayStat: Handler = (_form, session) => {
  const days = new Map<string, number>();
  for (const { proDate, totalNum } of boughtFrom({}, session)) {
    if (!days.has(proDate) && days.size === DAYS_SHOWN) break;
    days.set(proDate, roundMoney((days.get(proDate) ?? 0) + totalNum));
  }
  const newestFirst = Array.from(days, ([proDate, totalNum]) => ({ proDate, totalNum }));
  return { rows: newestFirst.reverse() };
};

const monthStat: Handler = ({ year }, session) => {
  const months = groupedBy(
    boughtFrom({}, session).filter(({ proDate }) => proDate.startsWith(`${Number(year)}-`)),
    ({ proDate }) => proDate.slice(0, 7),
  );
  return {
    rows: Array.from(months, ([month, bills]) => {
      const { totalNum: totalCount, ...sums } = sumsOf(bills);
      return seen({ month, totalCount, ...sums }, session);
    }),
  };
};

// --- Styles -----------------------------------------------------------------------------------------

/** What the shop sold of its own goods that came of a supplier's, by his style; returns are taken off. */
function soldByOrigin(styleIds: number[], session: Session) {
  const wanted = new Set(styleIds);
  const origins = new Map<number, number>();
  for (const { id, suppSpuId, chainSpuId } of allStyles(session).values()) {
    const origin = [suppSpuId, chainSpuId].map(Number).find((one) => wanted.has(one));
    if (origin) origins.set(id, origin);
  }
  const sold = new Map<number, number>();
  for (const { id, num } of rows<{ id: number; num: number }>(
    `SELECT tenantSpuId id, sum(num) num FROM soldLine WHERE unitId = ? AND shopId = ?
     AND tenantSpuId IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId`,
    session.unitId,
    session.shopId,
    JSON.stringify([...origins.keys()]),
  )) {
    const origin = origins.get(id) as number;
    sold.set(origin, roundMoney((sold.get(origin) ?? 0) + num));
  }
  return sold;
}

const RANKED = ['purNum', 'salesNum', 'sellThroughRate'];

const rankStyles: Handler = (form, session) => {
  const bought = stylesOn(boughtFrom({ mpErpId: form.mpErpId }, session));
  const sold = soldByOrigin(
    bought.map(({ styleId }) => styleId),
    session,
  );
  const all = bought.map(({ styleId, unitId, num: purNum }): Form => {
    const salesNum = sold.get(styleId) ?? 0;
    const sellThroughRate = purNum > 0 ? Math.round((salesNum / purNum) * 10_000) / 10_000 : '';
    return { styleId, unitId, purNum, salesNum, sellThroughRate };
  });
  const field = RANKED.find((name) => name === form.sortField) ?? RANKED[0];
  const direction = form.sortOrder === 'asc' ? 1 : -1;
  all.sort((a, b) => direction * (Number(a[field]) - Number(b[field])) || a.styleId - b.styleId);
  const total = (name: string) => roundMoney(all.reduce((sum, row) => sum + row[name], 0));
  return {
    total: all.length,
    rows: shownPart(all, form).map(({ unitId, ...row }) => {
      const { code, name, docId } = styleOfSeller(row.styleId, unitId);
      // The platform calls its goods by their code.
      return { ...row, name, tenantSpuId: code, docId: String(docId ?? '').split(',')[0] };
    }),
    sum: { purNum: total('purNum'), salesNum: total('salesNum') },
  };
};

const picturesOf = (docId: unknown) =>
  String(docId ?? '')
    .split(',')
    .filter(Boolean);

const listStyles: Handler = (form, session) => {
  const { shopid, epid, sn } = form;
  const words = wordsIn(form);
  const bills = boughtFrom({ shopid, epid, sn }, session);
  const sellers = new Map(bills.map(({ id, seller }) => [id, seller]));
  const all = stylesOn(bills)
    .map(({ styleId, unitId, billId }) => {
      const { code, name, docId } = styleOfSeller(styleId, unitId);
      const pictures = picturesOf(docId);
      return { styleId, code, name, pictures, picCount: pictures.length, billId };
    })
    .filter((style) => {
      const text = `${style.code} ${style.name}`.toLowerCase();
      return style.picCount && words.every((word) => text.includes(word));
    });
  const shown = shownPart(all, form).map(({ pictures, billId, ...row }) => ({
    ...row,
    mpErpName: sellers.get(billId)?.name,
    vxDocCaptions: { docId: pictureVariants(pictures[0], session) },
  }));
  const picCount = all.reduce((sum, row) => sum + row.picCount, 0);
  return listOf(all, shown, { styleCount: all.length, picCount }, session);
};

/** All pictures of a style, or of the styles on a bill; nobody gets those of what he didn't buy. */
const stylePictures: Handler = ({ styleId, billId }, session) => {
  const bought = boughtFrom({}, session);
  const bills = billId ? bought.filter(({ id }) => id === Number(billId)) : bought;
  const styles = stylesOn(bills).filter((style) => !styleId || style.styleId === Number(styleId));
  if (!styles.length || !(styleId || billId)) refuse('货品不存在');
  const last = bills.find(({ id }) => id === styles[0].billId) ?? bills[0];
  const { seller } = last;
  const shop = {
    mpErpId: seller.shopId,
    mpErpName: seller.name,
    shopName: seller.shopName,
    mpErpAvatar: logoOf(seller, session),
  };
  return {
    shop: seen(shop, session),
    rows: styles.map((style) => {
      const { code, name, docId } = styleOfSeller(style.styleId, style.unitId);
      return {
        styleId: style.styleId,
        code,
        name,
        pictures: pictureVariants(docId, session),
      };
    }),
  };
};

const { query } = Features.purchase;

export default {
  'vx-rofa-eb-trustLogin': allow(query, (_form, session) => ({
    slbUrl: `${session.origin}/mp`,
    sessionId: pageToken(session, 'platform'),
  })),
  'vx-mp-shopList': allow(query, listShops),
  'vx-mp-getUserShopBuyData': allow(query, ofOne('mpErpId', shopData)),
  'vx-mp-sumEsBillShopInfo': allow(query, ofOne('mpErpId', shopSums)),
  'vx-mp-shareBillList': allow(query, ofOne('shopid', listBills)),
  'vx-mp-sumEsBillStyleInfo': allow(query, ofOne('mpErpId', rankStyles)),
  'vx-mp-buyDayStat': allow(query, dayStat),
  'vx-mp-buyMonthStat': allow(query, monthStat),
  'vx-mp-styleList': allow(query, listStyles),
  'vx-mp-stylePics': allow(query, stylePictures),
} satisfies Record<string, Handler>;
