import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { refuse } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { listRecords, pageOf, roundMoney } from '../../core/records/record';
import { partyIds, partyOptions } from '../../customer/parties';
import { allStyles } from '../../goods/styleFilter';
import { lastDays } from '../../stock/replenishment';

const LOOK_BACK_DAYS = 180;

/** Pieces of the same class or brand, and those of each: some are of both. */
interface Bought {
  id: number;
  num: number;
  classNum: number;
  brandNum: number;
}

/** Who bought goods of the same class or brand, but never these. */
const likelyCustomers: HandlerOf<'vx-rofa-fetchSpuIntelligentCustomers'> = (
  { tenantSpuId, ...form },
  session,
) => {
  const style = allStyles(session).get(Number(tenantSpuId)) ?? refuse('货品不存在');
  const alikeIn = (field: 'classId' | 'brandId') =>
    [...allStyles(session).values()]
      .filter((other) => style[field] > 0 && other[field] === style[field])
      .map(({ id }) => id);
  const ofClass = alikeIn('classId');
  const ofBrand = alikeIn('brandId');
  const bought = new Map(
    rows<Bought>(
      `SELECT compId id, sum(num) num,
       total(CASE WHEN tenantSpuId IN (SELECT value FROM json_each(?)) THEN num END) classNum,
       total(CASE WHEN tenantSpuId IN (SELECT value FROM json_each(?)) THEN num END) brandNum
       FROM line WHERE kind = 'sale' AND flag = 1 AND unitId = ?
       AND compId > 0 AND proDate >= ? AND tenantSpuId IN (SELECT value FROM json_each(?))
       AND compId NOT IN (SELECT compId FROM line WHERE kind = 'sale' AND flag = 1 AND tenantSpuId = ?)
       GROUP BY compId HAVING sum(num) > 0`,
      JSON.stringify(ofClass),
      JSON.stringify(ofBrand),
      session.unitId,
      lastDays(LOOK_BACK_DAYS).startDate,
      JSON.stringify([...ofClass, ...ofBrand]),
      style.id,
    ).map(({ id, num, classNum, brandNum }) => [
      id,
      { num: roundMoney(num), classNum: roundMoney(classNum), brandNum: roundMoney(brandNum) },
    ]),
  );
  const asked = { flag: 1, ids: [...bought.keys()].join() || '0' };
  const known = partyIds('sc_user_cust', asked, session);
  const numOf = (id: number) => bought.get(id)?.num ?? 0;
  known.sort((a, b) => numOf(b) - numOf(a) || a - b);
  const shown = pageOf(known, form);
  const customers = new Map(
    listRecords(
      'sc_user_cust',
      { ids: shown.join() || '0' },
      session,
      partyOptions('sc_user_cust'),
    ).rows.map((customer) => [customer.id, customer]),
  );
  const [{ vxCaption }] = withCaptions(
    [{ classId: style.classId, brandId: style.brandId }],
    session,
  );
  return {
    rows: shown
      .flatMap((id) => customers.get(id) ?? [])
      .map(({ id, userName, avatar, gender, rank, vxCaption: own }) => ({
        id,
        custId: id,
        userName,
        avatar,
        gender,
        rank,
        ...bought.get(Number(id)),
        vxCaption: { rank: own.rank, classId: vxCaption.classId },
      })),
    total: known.length,
  };
};

export default {
  'vx-rofa-fetchSpuIntelligentCustomers': allow(Features.diary.goodsAnalyze, likelyCustomers),
} satisfies Handlers;
