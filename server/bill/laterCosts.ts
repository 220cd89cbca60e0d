import type { Bill, Line } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { rows, run, value } from '../core/records/db';
import { get } from '../core/records/record';
import { onCosts } from '../goods/tellCosts';
import { costOf, HAD_NO_COST } from './billLines';
import { noteSold } from './sold';

type SoldLine = Pick<Line, 'id' | 'bill' | 'tenantSpuId' | 'colorId' | 'sizeId' | 'cost'>;

/**
 * What was sold of a style under such a condition, and what came back of that: it cost the same. The few sold lines
 * are read first: any other order goes through all that the shop has ever sold.
 */
export const soldLinesQuery = (condition: string) =>
  `WITH sold AS MATERIALIZED (
     SELECT id FROM line WHERE tenantSpuId = ? AND kind = 'sale' AND (${condition}))
   SELECT id, bill, tenantSpuId, colorId, sizeId, cost FROM line WHERE id IN (
     SELECT id FROM sold
     UNION SELECT back.id FROM sold CROSS JOIN line back ON back.relId > 0 AND back.relId = sold.id
     UNION SELECT backLine FROM sold CROSS JOIN returnedPiece ON soldLine = sold.id)`;

const soldLines = (styleId: number, condition: string, ...values: number[]) =>
  rows<SoldLine>(soldLinesQuery(condition), styleId, ...values);

/** Sold pieces have the cost of their goods by now, and so they do in all reports. */
function renewCosts(lines: SoldLine[], session: Session) {
  const changed = lines.filter((line) => {
    const cost = costOf(line, session);
    if (cost === line.cost) return false;
    run(
      `UPDATE line SET cost = ?, data = iif(cost, data, json_set(data, '$.hadNoCost', 1))
       WHERE id = ?`,
      cost,
      line.id,
    );
    return true;
  });
  for (const bill of new Set(changed.map((line) => line.bill))) {
    const isSold = value('SELECT 1 FROM sold WHERE bill = ?', bill);
    if (isSold) noteSold(get('sale', bill, session) as Bill, session);
  }
}

/** Pieces that were sold at a cost which a purchase had said wrongly have the right one. */
export const correctCosts = (
  wrong: number,
  styleId: number,
  session: Session,
  isMeant: (line: SoldLine) => boolean,
) => renewCosts(soldLines(styleId, 'cost = ?', wrong).filter(isMeant), session);

// Pieces that were sold before anybody said what they cost have the first cost that is said, and then each that is typed.
onCosts((styleId, session, formerCost) => {
  const isTyped = (line: SoldLine) => {
    const cost = costOf(line, session);
    // Whoever empties it says nothing.
    return formerCost && cost && cost !== formerCost(line);
  };
  const lines = soldLines(styleId, `cost = 0 OR ${HAD_NO_COST}`);
  renewCosts(
    lines.filter((line) => !line.cost || isTyped(line)),
    session,
  );
});
