import { DictType } from '../../src/db/DictType';
import { ownerOfShop } from '../core/people/session';
import { rows } from '../core/records/db';
import { annotate, find, records, update } from '../core/records/record';
import { CLEARED } from './endedScore';
import { levelFor, mostScore, vipLevels } from './vipLevels';

/** What the levels of a new shop begin with. */
const THRESHOLDS = ['0', '500', '2000', '5000', '20000'];

/**
 * Levels had no threshold once, and a single point led to the highest. Its customers go to the level
 * that their points reach; whoever has none was put there by hand.
 */
export function giveLevelsThresholds() {
  for (const { unitId } of rows<{ unitId: number }>(
    "SELECT DISTINCT unitId FROM rec WHERE kind = 'sc_dict' AND unitId > 0",
  )) {
    const session = ownerOfShop({ unitId });
    const levels = records('sc_dict', { typeId: DictType.vipRank, flag: 1 }, session)
      .sort((a, b) => a.codeValue - b.codeValue)
      .map((level) => ({ ...level, props: JSON.parse(level.props || '{}') }));
    if (levels.some(({ props }) => props.scoreValueClause)) continue;
    for (const [place, { id, props }] of levels.entries()) {
      const scoreValueClause = THRESHOLDS[place] ?? '';
      update('sc_dict', id, { props: JSON.stringify({ ...props, scoreValueClause }) }, session);
    }
    const raised = rows<{ id: number; score: number }>(
      `SELECT rec.id, sum(total.num) score FROM rec JOIN total ON total.a = rec.id AND what = 'score'
       WHERE kind = 'sc_user_cust' AND unitId = ? AND json_extract(data, '$.rank') = ? GROUP BY rec.id`,
      unitId,
      levels.at(-1)?.codeValue ?? 0,
    );
    for (const { id, score } of raised) {
      annotate('sc_user_cust', id, { rank: levelFor(score, vipLevels(session)) }, session);
    }
  }
}

/** Where clearing points once took the levels along, those before it lead to none any more. */
export function noteClearedLevels() {
  for (const { custId, unitId, id } of rows<{ custId: number; unitId: number; id: number }>(
    `SELECT json_extract(data, '$.custId') custId, unitId, max(id) id FROM rec
     WHERE kind = 'scoreChange' AND json_extract(data, '$.rem') = ? GROUP BY 1, 2`,
    CLEARED,
  )) {
    const session = ownerOfShop({ unitId });
    const { rank = 0 } = find('sc_user_cust', custId, session) ?? {};
    const isCleared = levelFor(mostScore(custId), vipLevels(session)) > rank;
    if (isCleared) annotate('sc_user_cust', custId, { levelSince: id }, session);
  }
}
