import { finishTask, type JobType } from '../core/background/tasks';
import { refuse, type Session } from '../core/people/session';
import { belongsToShop, find, insert, type Rec, update } from '../core/records/record';
import { type GoodsChoice, goodsOfChoice } from './goodsRange';
import type { Style } from './styleFilter';
import { type GoodsKind, isKnownIn } from './styleShops';

belongsToShop('goodsAdjust');

/** What is written of a style, or of its colours and sizes. */
export type GoodsFields = Partial<Rec<GoodsKind>>;

const namesIn = (fields: GoodsFields) => Object.keys(fields) as (keyof GoodsFields)[];

/** What a record held before a batch, and what it has held since. */
interface Change {
  kind: GoodsKind;
  id: number;
  before: GoodsFields;
  after: GoodsFields;
}

/** What a batch did to one style; with a reason, nothing. */
export interface Outcome {
  cause?: string;
  changes?: Change[];
  /** What the page shows of it. */
  oldValue?: string;
  newValue?: string;
  originValue?: string;
}

export interface AdjustedStyle extends Omit<Outcome, 'cause'> {
  tenantSpuId: number;
  /** -1 for a style that stayed as it was. */
  execFlag: 1 | -1;
  execFailedCause: string;
  changes: Change[];
}

/** The goods that a batch is about: those of the shop in which somebody works. */
export function goodsOfBatch(spuRange: GoodsChoice | undefined, session: Session) {
  const shopId = Number(spuRange?.spuQryParam?.shopId) || session.shopId;
  if (shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  const styles = goodsOfChoice(spuRange ?? {}, session);
  const own = styles.filter((style) => isKnownIn(style, shopId));
  return own.length ? own : refuse('没有可操作的货品');
}

/** Changes a record, and says what that was. */
export function change(
  kind: GoodsKind,
  record: Readonly<Rec<GoodsKind>>,
  after: GoodsFields,
  session: Session,
): Change {
  const before = Object.fromEntries(namesIn(after).map((name) => [name, record[name] ?? '']));
  update(kind, record.id, after, session);
  return { kind, id: record.id, before, after };
}

/** Changes one style after the other, and keeps what became of each. */
export function adjustGoods(
  styles: readonly Style[],
  batch: Partial<Rec<'goodsAdjust'>> & { jobType: JobType },
  adjust: (style: Style) => Outcome,
  session: Session,
) {
  const { jobType, ...head } = batch;
  const rows = styles.map((style): AdjustedStyle => {
    const { cause = '', changes = [], ...outcome } = adjust(style);
    const execFlag = cause ? -1 : 1;
    return { tenantSpuId: style.id, execFlag, execFailedCause: cause, changes, ...outcome };
  });
  const failed = rows.filter(({ execFlag }) => execFlag < 0).length;
  const execResult = { total: rows.length, successNum: rows.length - failed, failedNum: failed };
  // The lists of what was done read no thousand goods for each line.
  const { id: rowsId } = insert('goodsAdjustRows', { rows }, session);
  const fields = { ...head, rowsId, execResult: JSON.stringify(execResult) };
  const { id } = insert('goodsAdjust', fields, session);
  finishTask(jobType, session);
  return { val: id, ...execResult };
}

export const adjustedStyles = (adjustment: Rec<'goodsAdjust'>, session: Session): AdjustedStyle[] =>
  find('goodsAdjustRows', adjustment.rowsId, session)?.rows ?? [];

/** Whether a record still holds what the batch gave it. */
const isUntouched = (record: GoodsFields, after: GoodsFields) =>
  namesIn(after).every(
    (name) => JSON.stringify(record[name] ?? '') === JSON.stringify(after[name]),
  );

/** Puts back what a batch did to one style, unless somebody has changed it again since. */
function putBack({ changes }: AdjustedStyle, session: Session) {
  // Prices by colour and size belong together with the lowest of them.
  const isSame = changes.every(({ kind, id, after }) => {
    const record = find(kind, id, session);
    return record && isUntouched(record, after);
  });
  if (isSame) for (const { kind, id, before } of changes) update(kind, id, before, session);
  return isSame;
}

/**
 * Puts back what a batch changed, and says how many goods stayed as they are because of a later change.
 * Those remain on its record: once the later change is gone, they can go back as well.
 */
export function revokeAdjustment(adjustment: Rec<'goodsAdjust'>, session: Session) {
  if (adjustment.flag !== 1) refuse('该记录已撤销');
  const changed = adjustedStyles(adjustment, session).filter(({ execFlag }) => execFlag > 0);
  const rows = changed.filter((style) => !putBack(style, session));
  const stayedNum = rows.length;
  if (!stayedNum) {
    update('goodsAdjust', adjustment.id, { flag: 0 }, session);
    return { stayedNum };
  }
  if (stayedNum === changed.length) refuse('这些货品之后又改过，请先撤销较新的修改');
  update('goodsAdjustRows', adjustment.rowsId, { rows }, session);
  const execResult = { total: stayedNum, successNum: stayedNum, failedNum: 0 };
  update('goodsAdjust', adjustment.id, { execResult: JSON.stringify(execResult) }, session);
  return { stayedNum };
}
