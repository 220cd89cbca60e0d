/*
 * Reads and edits the tree of goods classes, in which a parentId of 0 stands for the top level.
 * The queries work on the classes of the session and leave them as they are. A save checks name
 * and parent first, then writes the record, repairs the tree around it and sets the state last,
 * because the later steps need the saved id. Enabling and disabling go through the same
 * setClassState as a save does.
 */
import { Features } from '../../../src/core/rights/Features';
import { plainName } from '../../../src/core/texts/plainName';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { type Handler, refuse, saying } from '../../core/people/session';
import { initials } from '../../core/places/pinyin';
import { once } from '../../core/records/once';
import { annotate, get, idsIn, insert, update } from '../../core/records/record';
import {
  branchOf,
  CLASS_KIND,
  type ClassOption,
  childrenOf,
  classesOf,
  nextOrder,
  repairClassTree,
  setClassState,
} from '../classTree';
import { classRatios, readBy } from '../costRatios';

const EDIT = Features.goodsClass.edit;

const queryTree: HandlerOf<'vx-dres-queryClassTree'> = ({ flag, includeSubs = true }, session) => {
  // Without a flag, or with an empty one, both states stay in. The filter runs before the tree is
  // built from the top, so a class whose parent is filtered out isn't reached either.
  const classes = classesOf(session)
    .filter((item) => flag === undefined || flag === '' || item.flag === Number(flag))
    .sort((a, b) => a.showOrder - b.showOrder || b.id - a.id);
  // Descends from parent to children, counting deep from 1. includeSubs may be the boolean or the
  // text 'false'; then items is left out altogether and only the top level comes back.
  const optionsBelow = (parentId: number, deep: number): ClassOption[] =>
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

const getClass: HandlerOf<'vx-dres-class-getById'> = ({ id }, session) => {
  const found = get(CLASS_KIND, id, session);
  const parentId = found.parentId ? get(CLASS_KIND, found.parentId, session).name : '';
  return { ...readBy(session, found, classRatios), vxCaption: { parentId } };
};

const saveClass: HandlerOf<'vx-dres-class-save'> = (form, session) => {
  const name = String(form.name ?? '').trim();
  if (!name) refuse('请输入分类名称');
  const classes = classesOf(session);
  // An id that is missing, empty or 0 means a new class, and old stays undefined from here on.
  const old = Number(form.id) ? get(CLASS_KIND, form.id, session) : undefined;
  const parentId = Number(form.parentId) || 0;
  if (parentId) get(CLASS_KIND, parentId, session);
  // Checked before anything is written: a class hung below its own branch would make a loop that
  // no longer hangs from the top.
  if (old && branchOf(classes, old).some(({ id }) => id === parentId)) {
    refuse('上级分类不能是自己或自己的下级');
  }
  // The class itself is left out, so that it neither collides with its own name nor counts when
  // its place among new siblings is sought.
  const siblings = childrenOf(classes, parentId).filter(({ id }) => id !== old?.id);
  // For a new class the first comparison is already true, since undefined is never equal to a
  // number, so old.name isn't read. A class that keeps its parent and its plain name isn't checked
  // for duplicates again.
  const isNamedAnew = old?.parentId !== parentId || plainName(old.name) !== plainName(name);
  if (isNamedAnew && siblings.some((other) => plainName(other.name) === plainName(name)))
    refuse(`“${name}”已存在`);

  const { rem = '', calcPriceConfig } = form;
  // showOrder is written only for a new class or one that moves to another parent; otherwise it
  // keeps its place. A calcPriceConfig of null ends up as '', because typeof null is 'object' too.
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
  // level and hasChild are only starting values here; the tree is repaired right after the insert.
  const saved = old
    ? update(CLASS_KIND, old.id, fields, session)
    : insert(CLASS_KIND, { ...fields, level: 1, hasChild: 0 }, session);
  repairClassTree(session);
  // A flag in the form counts only for a class that existed before; a new one keeps the flag it
  // was saved with.
  const flag = old && form.flag !== undefined ? Number(form.flag) : saved.flag;
  setClassState([saved.id], flag, session);
  return { val: saved.id };
};

/** The state of a class and of those that belong to it. */
const switchTo =
  (flag: number): Handler =>
  (form, session) => {
    const ids = idsIn(form);
    setClassState(ids, flag, session);
    // Counts the ids that were asked for, not the classes whose state really changed.
    return { val: ids.length };
  };

const saveOrder: Handler = ({ list = [] }, session) => {
  for (const { id, showOrder } of list) {
    annotate(
      CLASS_KIND,
      get(CLASS_KIND, id, session).id,
      { showOrder: Number(showOrder) },
      session,
    );
  }
  return { val: list.length };
};

export default {
  'vx-dres-queryClassTree': queryTree,
  'vx-dres-class-getById': getClass,
  'vx-dres-class-save': allow(EDIT, saying('保存成功', once(saveClass))),
  'vx-dres-class-enable': allow(EDIT, saying('已启用', switchTo(1))),
  'vx-dres-class-disable': allow(EDIT, saying('已停用', switchTo(0))),
  'vx-config-batchUpdateGoodsClassShowOrder': allow(EDIT, saveOrder),
} satisfies Handlers;
