import { daily } from '../core/background/daily';
import { ownerOfShop, type Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { onArrival } from '../core/records/ledger';
import { dateText, settingOf, update } from '../core/records/record';
import { goodsUnderWay, orderedGoods } from './underWay';

const DAY_MS = 24 * 60 * 60_000;

/**
 * Stops styles that came long ago and have been sold out for some time. What is in stock stays, also what
 * is ordered, on its way to another shop or put away until its season.
 */
export function stopOldStyles(session: Session, day: string) {
  const { flag, marketDay = 30, stockZeroDay = 0 } = settingOf('autoStop', session);
  if (Number(flag) !== 1) return;
  const before = (days: number) =>
    dateText(new Date(Date.parse(`${day}T12:00:00`) - days * DAY_MS));
  const stopped = rows<{ id: number; ver: number }>(
    `SELECT id, ifnull(json_extract(data, '$.ver'), 0) ver FROM rec
     WHERE kind = 'dres_style' AND unitId = ? AND flag = 1
     AND ifnull(json_extract(data, '$.marketDate'), '') BETWEEN '1' AND ?
     AND NOT EXISTS (SELECT 1 FROM stock WHERE tenantSpuId = rec.id AND num <> 0)
     AND NOT EXISTS (SELECT 1 FROM seasonalStock WHERE tenantSpuId = rec.id AND num <> 0)
     AND id NOT IN (SELECT tenantSpuId FROM stockMove WHERE proDate > ?)`,
    session.unitId,
    before(marketDay),
    before(stockZeroDay),
  );
  const awaited = new Set([
    ...goodsUnderWay(session).map(({ tenantSpuId }) => tenantSpuId),
    ...orderedGoods(session),
  ]);
  for (const { id, ver } of stopped) {
    // Whoever changes the goods after that decides himself.
    if (!awaited.has(id)) update('dres_style', id, { flag: 0, stoppedInVer: ver + 1 }, session);
  }
}

/** What was stopped by itself is in use again as soon as pieces come in. */
onArrival((styleIds) => {
  const stopped = rows<{ id: number; unitId: number }>(
    `SELECT id, unitId FROM rec WHERE kind = 'dres_style' AND flag = 0
     AND id IN (SELECT value FROM json_each(?))
     AND json_extract(data, '$.stoppedInVer') = json_extract(data, '$.ver')`,
    JSON.stringify(styleIds),
  );
  for (const { id, unitId } of stopped) {
    const session = ownerOfShop({ unitId });
    update('dres_style', id, { flag: 1 }, session);
  }
});

daily({ name: 'autoStop', hour: 1, work: stopOldStyles });
