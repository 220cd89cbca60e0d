import { refuse, type Session } from '../core/people/session';
import { annotate, get, type Rec, records, update } from '../core/records/record';

export const CLASS_KIND = 'dres_style_class';
/** Filters show no more, so goods of a deeper class could not be found. */
const MOST_LEVELS = 3;

export interface ClassOption {
  id: number;
  value: string;
  deep: number;
  flag: number;
  rem: string;
  items?: ClassOption[];
}

export const classesOf = (session: Session) => records(CLASS_KIND, {}, session);

export const childrenOf = (classes: readonly Rec<'dres_style_class'>[], id: number) =>
  classes.filter(({ parentId }) => Number(parentId) === id);

/** A class with everything below it, the nearest first. */
export function branchOf(
  classes: readonly Rec<'dres_style_class'>[],
  top: Rec<'dres_style_class'>,
): Rec<'dres_style_class'>[] {
  const branch = [top];
  for (const item of branch) branch.push(...childrenOf(classes, item.id));
  return branch;
}

/** Brings levels and marks of the whole tree in line with its parents. */
export function repairClassTree(session: Session) {
  const classes = classesOf(session);
  const visit = (parentId: number, level: number) => {
    for (const item of childrenOf(classes, parentId)) {
      const hasChild = childrenOf(classes, item.id).length ? 1 : 0;
      if (level > MOST_LEVELS) refuse(`货品分类最多${MOST_LEVELS}级`);
      if (item.level !== level || item.hasChild !== hasChild) {
        annotate(CLASS_KIND, item.id, { level, hasChild }, session);
      }
      visit(item.id, level + 1);
    }
  };
  visit(0, 1);
}

/** A stopped class takes those below along, until it is started again; one in use needs those above it. */
export function setClassState(ids: number[], flag: number, session: Session) {
  for (const id of ids) {
    const item = get(CLASS_KIND, id, session);
    const below = item.flag === flag ? [] : branchOf(classesOf(session), item).slice(1);
    // It may itself have gone with one above it, and those below with both of them.
    const top = item.stoppedWith || id;
    const wentAlong = ({ stoppedWith }: (typeof below)[0]) => [id, top].includes(stoppedWith);
    const affected = [item, ...below.filter((other) => !flag || wentAlong(other))];
    for (let { parentId } = item; flag && parentId; ) {
      const parent = get(CLASS_KIND, parentId, session);
      affected.push(parent);
      parentId = parent.parentId;
    }
    for (const other of affected) {
      const stoppedWith = flag || other === item ? 0 : id;
      if (other.flag !== flag) update(CLASS_KIND, other.id, { flag, stoppedWith }, session);
    }
  }
}

export const nextOrder = (siblings: readonly Rec<'dres_style_class'>[]) =>
  Math.max(0, ...siblings.map(({ showOrder }) => Number(showOrder) || 0)) + 1;
