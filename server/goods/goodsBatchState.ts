import type { JobType } from '../core/background/tasks';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { isDeleted, restoreDeleted } from './deletedGoods';
import { adjustGoods, change, type Outcome } from './goodsAdjust';
import type { Style } from './styleFilter';
import { goodsUnderWay, orderedGoods } from './underWay';

/** In use, stopped, deleted. */
export type GoodsState = 1 | 0 | -1;

const JOB: Record<GoodsState, JobType> = {
  1: 'batchEnableSpu',
  0: 'batchDisableSpu',
  [-1]: 'batchDeleteSpu',
};

/** Goods that are ordered, stand on a bill which is put aside, or are on their way to another shop. */
function busyGoods(session: Session) {
  const busy = new Map(orderedGoods(session).map((id) => [id, '有未完成的订单']));
  for (const { tenantSpuId } of goodsUnderWay(session)) busy.set(tenantSpuId, '调拨在途');
  for (const { id } of rows<{ id: number }>(
    `SELECT DISTINCT json_extract(line.value, '$.tenantSpuId') id
     FROM rec, json_each(rec.data, '$.details') line
     WHERE kind = 'pend' AND unitId = ? AND flag = 1`,
    session.unitId,
  )) {
    busy.set(Number(id), '在挂单中');
  }
  return busy;
}

/** Why a style has to stay; nothing where it can be deleted. */
function reasonsToKeep(styles: readonly Style[], session: Session) {
  const busy = busyGoods(session);
  const stocked = rows<{ id: number }>(
    `SELECT value id FROM json_each(?)
     WHERE EXISTS (SELECT 1 FROM stock WHERE tenantSpuId = value AND num <> 0)
     OR EXISTS (SELECT 1 FROM seasonalStock WHERE tenantSpuId = value AND num <> 0)`,
    JSON.stringify(styles.map(({ id }) => id)),
  );
  for (const { id } of stocked) busy.set(id, '还有库存');
  return ({ id }: Style) => busy.get(id);
}

/** Starts, stops or deletes goods; bills keep the names and pictures of deleted ones. */
export function setGoodsState(styles: readonly Style[], state: GoodsState, session: Session) {
  const reasonAgainst = state === -1 ? reasonsToKeep(styles, session) : () => undefined;
  const adjust = (style: Style): Outcome => {
    const cause = reasonAgainst(style);
    if (cause || style.flag === state) return { cause };
    if (state === 1 && isDeleted(style)) {
      const { id, flag, code } = style;
      const after = { flag: state, code: restoreDeleted(style, session).code };
      return { changes: [{ kind: 'dres_style', id, before: { flag, code }, after }] };
    }
    return { changes: [change('dres_style', style, { flag: state }, session)] };
  };
  const batch = { propName: 'flag', val: state, jobType: JOB[state] };
  return adjustGoods(styles, batch, adjust, session);
}
