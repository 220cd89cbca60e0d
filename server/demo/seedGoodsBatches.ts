/*
 * Gives the unit's shops one shared goods group, adds ten styles that have rested since they came,
 * and leaves four bulk adjustments dated within the last three weeks. Bulk work goes through send,
 * which calls the API with the unit's session and throws on a non-zero code, while annotate
 * afterwards moves the resulting records back in time. The existing goods are read before the new
 * styles are created, so the adjustments work on older goods only.
 */
import { callAs } from '../call';
import { post, stockFlows } from '../core/records/ledger';
import { annotate, dateText, insert, type Rec, records, update } from '../core/records/record';
import { NEW_STYLE } from '../stock/openingStock';
import type { Unit } from './seedUnit';

const DAY_MS = 24 * 60 * 60 * 1000;

/**
 * Days are counted back from now, and the clock part is fixed. Callers that need only the day cut
 * the first ten characters.
 */
const timeOf = (daysAgo: number) => `${dateText(new Date(Date.now() - daysAgo * DAY_MS))} 16:20:00`;

/** They came long ago: the newest goods are those that everybody knows. */
const CAME = timeOf(600);

/** Nobody has bought any since. */
const RESTING_DAYS = [600, 185, 65, 35];

const STYLES = [
  '提花针织背心',
  '苎麻阔腿裤',
  '扎染方巾',
  '牛角扣短外套',
  '双面穿马甲',
  '灯芯绒半裙',
  '格纹贝雷帽',
  '真丝吊带',
  '水洗牛仔衬衫',
  '羊绒手套',
];

/** What one of the shops has alone, and what was done to many goods at once in the last weeks. */
export function seedGoodsBatches({ session, shops }: Unit) {
  const send = (
    apiKey: string,
    form: { propName?: string; spus?: object[]; directInv?: number; isPublic?: number },
  ) => {
    // A hashKey inside form would win, because form is spread last. Without a propName the key
    // ends in "undefined", but it still differs between calls by apiKey.
    const reply = callAs(session, apiKey, { hashKey: `demo ${apiKey} ${form.propName}`, ...form });
    if (reply.code !== 0) throw new Error(`${apiKey}: ${reply.msg}`);
    return reply.data;
  };
  const group = insert('spuGroup', { name: '门店共享货品' }, session);
  for (const { id } of shops) update('shop', id, { spuGroups: String(group.id) }, session);

  // The ten new styles borrow their class and supplier from these by index, so at least ten must
  // be found.
  const goods = records('dres_style', { flag: 1, servFlag: 0, special: 0 }, session).slice(-40);
  const spus = STYLES.map((name, index) => ({
    spuCommonDto: { name, code: `R${2001 + index}`, stdprice1: 129 + index * 20, purPrice: 50 },
    spuExtraDto: {
      classId: goods[index].classId,
      suppId: goods[index].suppId,
      marketDate: CAME.slice(0, 10),
    },
    stock: [{ colorId: 1, sizeId: 8, stockNum: 4 }],
  }));
  const { ids } = send('vx-dres-spu-createBatch', { spus, directInv: 1, isPublic: 0 });
  // The resting periods repeat in fours: index 5 gives 5 % 4 = 1, so that style gets a market date
  // 185 days ago.
  for (const [index, id] of String(ids).split(',').map(Number).entries()) {
    const marketDate = timeOf(RESTING_DAYS[index % RESTING_DAYS.length]).slice(0, 10);
    annotate('dres_style', id, { createdDate: CAME, marketDate }, session);
  }
  // These are found by bizType and not by the ids above, so any other new-style adjustment in the
  // result is posted and dated to the same day.
  for (const { id, shopId, details } of records('stockAdjust', { bizType: NEW_STYLE }, session)) {
    post(id, CAME.slice(0, 10), stockFlows(details, shopId, 1));
    annotate('stockAdjust', id, { createdDate: CAME }, session);
  }

  const range = (styles: Rec<'dres_style'>[]) => ({
    spuRange: { tenantSpuIds: styles.map(({ id }) => id).join() },
  });
  const some = goods.slice(0, 6);
  const origin = goods.find(({ originId }) => originId)?.originId;
  const stopped = records('dres_style', { flag: 0, servFlag: 0 }, session);
  // Oldest first. The same six styles go through the price change, the origin change and the
  // deletion, so the deletion has to stay last.
  const done: [daysAgo: number, apiKey: string, form: object][] = [
    [20, 'vx-dres-spu-disableByWhere', range(stopped)],
    [12, 'vx-dres-spu-adjustPriceInBatch-saveByWhere', { ...range(some), typeid: 1, stdprice3: 5 }],
    [
      5,
      'vx-dres-branchSpu-updatePropByWhere',
      { ...range(some), propName: 'originId', val: origin },
    ],
    [2, 'vx-dres-spu-deleteInBatch', range(some)],
  ];
  for (const [days, apiKey, form] of done) {
    // The reply's val is the id of the goodsAdjust record, which is what lets the entry be dated
    // back.
    const { val } = send(apiKey, form);
    const time = { createdDate: timeOf(days), updatedDate: timeOf(days) };
    annotate('goodsAdjust', val, time, session);
  }
}
