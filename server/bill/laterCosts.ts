import type { Bill, Line } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { rows, run, value } from '../core/records/db';
import { get } from '../core/records/record';
import { onCosts } from '../goods/tellCosts';
import { costOf } from './billLines';
import { noteSold } from './sold';

type SoldLine = Pick<Line, 'id' | 'bill' | 'tenantSpuId' | 'colorId' | 'sizeId' | 'cost'>;

/** Sold pieces cost what their goods do now, and so they do in all reports. */
function takeCosts(lines: SoldLine[], session: Session) {
  const changed = lines.filter((line) => {
    const cost = costOf(line, session);
    if (cost === line.cost) return false;
    run('UPDATE line SET cost = ? WHERE id = ?', cost, line.id);
    return true;
  });
  for (const bill of new Set(changed.map((line) => line.bill))) {
    const isSold = value('SELECT 1 FROM sold WHERE bill = ?', bill);
    if (isSold) noteSold(get('sale', bill, session) as Bill, session);
  }
}

const soldAt = (cost: number, styleId: number, before = Number.MAX_SAFE_INTEGER) =>
  rows<SoldLine>(
    `SELECT id, bill, tenantSpuId, colorId, sizeId, cost FROM line
     WHERE tenantSpuId = ? AND kind = 'sale' AND cost = ? AND bill < ?`,
    styleId,
    cost,
    before,
  );

// Pieces that were sold before anybody said what they cost have the first cost that is said.
onCosts((styleId, session) => takeCosts(soldAt(0, styleId), session));

/** A purchase takes the cost along that it brought: what was sold before it had that from nowhere else. */
export const emptySold = (purchase: number, cost: number, styleId: number, session: Session) =>
  takeCosts(soldAt(cost, styleId, purchase), session);
