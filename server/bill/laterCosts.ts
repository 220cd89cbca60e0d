import type { Bill, Line } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { rows, run, value } from '../core/records/db';
import { get } from '../core/records/record';
import { onCosts } from '../goods/tellCosts';
import { costOf } from './billLines';
import { noteSold } from './sold';

type SoldLine = Pick<Line, 'id' | 'bill' | 'tenantSpuId' | 'colorId' | 'sizeId'>;

/** Pieces that were sold at such a cost have that of their goods by now, and so they do in all reports. */
export function renewCosts(
  cost: number,
  styleId: number,
  session: Session,
  isMeant: (line: SoldLine) => boolean = () => true,
) {
  const sold = rows<SoldLine>(
    `SELECT id, bill, tenantSpuId, colorId, sizeId FROM line
     WHERE tenantSpuId = ? AND kind = 'sale' AND cost = ?`,
    styleId,
    cost,
  );
  const changed = sold.filter(isMeant).filter((line) => {
    const now = costOf(line, session);
    if (now !== cost) run('UPDATE line SET cost = ? WHERE id = ?', now, line.id);
    return now !== cost;
  });
  for (const bill of new Set(changed.map((line) => line.bill))) {
    const isSold = value('SELECT 1 FROM sold WHERE bill = ?', bill);
    if (isSold) noteSold(get('sale', bill, session) as Bill, session);
  }
}

// Pieces that were sold before anybody said what they cost have the first cost that is said.
onCosts((styleId, session) => renewCosts(0, styleId, session));
