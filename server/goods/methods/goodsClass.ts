import { Features } from '../../../src/core/rights/Features';
import { allow } from '../../core/people/rights';
import { type Handler, refuse, type Session, saying } from '../../core/people/session';
import { initials } from '../../core/places/pinyin';
import { once } from '../../core/records/once';
import { annotate, get, idsIn, insert, type Rec, records, update } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { classRatios, readBy } from '../costRatios';
import { STD_CLASSES } from '../stdClasses';

const KIND = 'dres_style_class';
const EDIT = Features.goodsClass.edit;
/** Filters show no more, so goods of a deeper class could not be found. */
const MOST_LEVELS = 3;

interface Option {
  id: number;
  value: string;
  deep: number;
  flag: number;
  rem: string;
  items?: Option[];
}

const classesOf = (session: Session) => records(KIND, {}, session);

const childrenOf = (classes: readonly Rec<'dres_style_class'>[], id: number) =>
  classes.filter(({ parentId }) => Number(parentId) === id);

/** A class with everything below it, the nearest first. */
function branchOf(
  classes: readonly Rec<'dres_style_class'>[],
  top: Rec<'dres_style_class'>,
): Rec<'dres_style_class'>[] {
  const branch = [top];
  for (const item of branch) branch.push(...childrenOf(classes, item.id));
  return branch;
}

const queryTree: Handler = ({ flag, includeSubs = true }, session) => {
  const classes = classesOf(session)
    .filter((item) => flag === undefined || flag === '' || item.flag === Number(flag))
    .sort((a, b) => a.showOrder - b.showOrder || b.id - a.id);
  const optionsBelow = (parentId: number, deep: number): Option[] =>
    childrenOf(classes, parentId).map(({ id, name, flag: state, rem }) => ({
      id,
      value: name,
      deep,
      flag: state,
      rem,
      ...(String(includeSubs) !== 'false' && { items: optionsBelow(id, deep + 1) }),
    }));
  return { options: optionsBelow(0, 1) };
};

const getClass: Handler = ({ id }, session) => {
  const found = get(KIND, id, session);
  const parentId = found.parentId ? get(KIND, found.parentId, session).name : '';
  return { ...readBy(session, found, classRatios), vxCaption: { parentId } };
};

/** Brings levels and marks of the whole tree in line with its parents. */
function repairTree(session: Session) {
  const classes = classesOf(session);
  const visit = (parentId: number, level: number) => {
    for (const item of childrenOf(classes, parentId)) {
      const hasChild = childrenOf(classes, item.id).length ? 1 : 0;
      if (level > MOST_LEVELS) refuse(`货品分类最多${MOST_LEVELS}级`);
      if (item.level !== level || item.hasChild !== hasChild) {
        annotate(KIND, item.id, { level, hasChild }, session);
      }
      visit(item.id, level + 1);
    }
  };
  visit(0, 1);
}

/** A stopped class takes those below along; one in use needs those above it. */
function setState(ids: number[], flag: number, session: Session) {
  const classes = classesOf(session);
  for (const id of ids) {
    const item = get(KIND, id, session);
    const affected = flag ? [item] : branchOf(classes, item);
    for (let { parentId } = item; flag && parentId; ) {
      const parent = get(KIND, parentId, session);
      affected.push(parent);
      parentId = parent.parentId;
    }
    for (const other of affected) {
      if (other.flag !== flag) update(KIND, other.id, { flag }, session);
    }
  }
}

const nextOrder = (siblings: readonly Rec<'dres_style_class'>[]) =>
  Math.max(0, ...siblings.map(({ showOrder }) => Number(showOrder) || 0)) + 1;

const saveClass: Handler = (form, session) => {
  const name = String(form.name ?? '').trim();
  if (!name) refuse('请输入分类名称');
  const classes = classesOf(session);
  const old = Number(form.id) ? get(KIND, form.id, session) : undefined;
  const parentId = Number(form.parentId) || 0;
  if (parentId) get(KIND, parentId, session);
  if (old && branchOf(classes, old).some(({ id }) => id === parentId)) {
    refuse('上级分类不能是自己或自己的下级');
  }
  const siblings = childrenOf(classes, parentId).filter(({ id }) => id !== old?.id);
  if (siblings.some((other) => other.name === name)) refuse(`“${name}”已存在`);

  const { rem = '', calcPriceConfig } = form;
  const fields = {
    name,
    namePy: initials(name),
    parentId,
    rem,
    calcPriceConfig:
      typeof calcPriceConfig === 'object' && calcPriceConfig
        ? JSON.stringify(calcPriceConfig)
        : (calcPriceConfig ?? ''),
    ...(old?.parentId !== parentId && { showOrder: nextOrder(siblings) }),
  };
  const saved = old
    ? update(KIND, old.id, fields, session)
    : insert(KIND, { ...fields, level: 1, hasChild: 0 }, session);
  repairTree(session);
  const flag = old && form.flag !== undefined ? Number(form.flag) : saved.flag;
  setState([saved.id], flag, session);
  return { val: saved.id };
};

/** The state of a class and of those that belong to it. */
const switchTo =
  (flag: number): Handler =>
  (form, session) => {
    const ids = idsIn(form);
    setState(ids, flag, session);
    return { val: ids.length };
  };

const saveOrder: Handler = ({ list = [] }, session) => {
  for (const { id, showOrder } of list) {
    annotate(KIND, get(KIND, id, session).id, { showOrder: Number(showOrder) }, session);
  }
  return { val: list.length };
};

// --- Standard classes -------------------------------------------------------------------------

interface StdClass extends Option {
  parent?: StdClass;
}

/** The standard tree and its classes by id; an id is the place in the tree. */
function standardTree() {
  const byId = new Map<number, StdClass>();
  const add = (value: string, parent?: StdClass) => {
    const item = {
      id: byId.size + 1,
      value: say(value),
      deep: (parent?.deep ?? 0) + 1,
      flag: 1,
      rem: '',
    };
    byId.set(item.id, { ...item, parent });
    return byId.get(item.id) as StdClass;
  };
  const options = Object.entries(STD_CLASSES).map(([name, groups]): Option => {
    const top = add(name);
    const items = Object.entries(groups).map(([group, names]): Option => {
      const middle = add(group, top);
      return { ...bare(middle), items: names.map((leaf) => bare(add(leaf, middle))) };
    });
    return { ...bare(top), items };
  });
  return { options, byId };
}

const bare = ({ parent: _parent, ...option }: StdClass): Option => option;

/** Takes standard classes over, with those above them; names that the shop has serve as they are. */
const copyStandard: Handler = (form, session) => {
  const { byId } = standardTree();
  const own = new Map(classesOf(session).map(({ name, id }) => [name, id]));
  let added = 0;
  const take = ({ value: name, parent }: StdClass): number => {
    const known = own.get(name);
    if (known) return known;
    const parentId = parent ? take(parent) : 0;
    const showOrder = nextOrder(childrenOf(classesOf(session), parentId));
    const fields = { name, namePy: initials(name), parentId, rem: '', calcPriceConfig: '' };
    const { id } = insert(KIND, { ...fields, level: 1, hasChild: 0, showOrder }, session);
    own.set(name, id);
    added += 1;
    return id;
  };
  const wanted = idsIn(form);
  if (!wanted.length) refuse('请选择分类');
  const taken = wanted.map((id) => take(byId.get(id) ?? refuse('没有这个标准分类')));
  repairTree(session);
  // Below a stopped class nobody would see them.
  setState(taken, 1, session);
  return { val: added };
};

export default {
  'vx-dres-queryClassTree': queryTree,
  'vx-dres-class-getById': getClass,
  'vx-dres-class-save': allow(EDIT, saying('保存成功', once(saveClass))),
  'vx-dres-class-enable': allow(EDIT, saying('已启用', switchTo(1))),
  'vx-dres-class-disable': allow(EDIT, saying('已停用', switchTo(0))),
  'vx-config-batchUpdateGoodsClassShowOrder': allow(EDIT, saveOrder),
  'vx-config-spuStdClass-tree': () => ({ options: standardTree().options }),
  'vx-dres-copyStdClass': allow(EDIT, once(copyStandard)),
} satisfies Record<string, Handler>;
