import { DictType } from '../../src/db/DictType';
import { ownerOfShop } from '../core/people/session';
import { rows } from '../core/records/db';
import { annotate, records, update } from '../core/records/record';
import { levelFor, vipLevels } from './vipLevels';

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
