import { daily } from '../core/daily';
import { rows } from '../core/db';
import { dateText, settingOf, update } from '../core/record';
import type { Session } from '../core/session';
import { goodsUnderWay } from './underWay';

const DAY_MS = 24 * 60 * 60_000;

/**
 * Stops styles that came long ago and have been sold out for some time. What is in stock stays, also what
 * is on its way to another shop or put away until its season.
 */
export function stopOldStyles(session: Session, day: string) {
  const { flag, marketDay, stockZeroDay } = settingOf('autoStop', session);
  if (Number(flag) !== 1) return;
  const before = (days: number) =>
    dateText(new Date(Date.parse(`${day}T12:00:00`) - days * DAY_MS));
  const stopped = rows<{ id: number }>(
    `SELECT id FROM rec WHERE kind = 'dres_style' AND unitId = ? AND flag = 1
     AND ifnull(json_extract(data, '$.marketDate'), '') BETWEEN '1' AND ?
     AND NOT EXISTS (SELECT 1 FROM total WHERE what IN ('stock', 'seasonal')
       AND b = rec.id AND num <> 0)
     AND id NOT IN (SELECT b FROM flow WHERE what = 'stock' AND proDate > ?)`,
    session.unitId,
    before(marketDay),
    before(stockZeroDay),
  );
  const underWay = new Set(goodsUnderWay(session).map(({ tenantSpuId }) => tenantSpuId));
  for (const { id } of stopped) {
    if (!underWay.has(id)) update('dres_style', id, { flag: 0 }, session);
  }
}

daily({ name: 'autoStop', hour: 1, work: stopOldStyles });
