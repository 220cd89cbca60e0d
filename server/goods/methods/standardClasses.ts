/*
 * Offers a ready tree of goods classes and copies chosen ones into the shop's own tree. The
 * standard tree is built anew for each call and numbered in the order of the walk, so the ids that
 * a client sends back fit only while STD_CLASSES stays the same. Copying climbs from a chosen
 * class to its parents, adds what is missing, and then repairs the tree.
 */
import { Features } from '../../../src/core/rights/Features';
import type { NamedRecords } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { refuse } from '../../core/people/session';
import { initials } from '../../core/places/pinyin';
import { once } from '../../core/records/once';
import { idsIn, insert } from '../../core/records/record';
import { say } from '../../core/texts/say';
import {
  CLASS_KIND,
  type ClassOption,
  childrenOf,
  classesOf,
  nextOrder,
  repairClassTree,
  setClassState,
} from '../classTree';
import { STD_CLASSES } from '../stdClasses';

interface StdClass extends ClassOption {
  parent?: StdClass;
}

/** The standard tree and its classes by id; an id is the place in the tree. */
function standardTree() {
  const byId = new Map<number, StdClass>();
  const add = (value: string, parent?: StdClass) => {
    // Ids start at 1 and a parent is added before its children: the first top class is 1, its
    // first group 2, the first leaf of that group 3.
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
  const options = Object.entries(STD_CLASSES).map(([name, groups]): ClassOption => {
    const top = add(name);
    const items = Object.entries(groups).map(([group, names]): ClassOption => {
      const middle = add(group, top);
      return { ...bare(middle), items: names.map((leaf) => bare(add(leaf, middle))) };
    });
    return { ...bare(top), items };
  });
  return { options, byId };
}

const bare = ({ parent: _parent, ...option }: StdClass): ClassOption => option;

/** Takes standard classes over, with those above them; names that the shop has serve as they are. */
const copyStandard: HandlerOf<'vx-dres-copyStdClass', keyof NamedRecords> = (form, session) => {
  const { byId } = standardTree();
  const own = new Map(classesOf(session).map(({ name, id }) => [name, id]));
  let added = 0;
  const take = ({ value: name, parent }: StdClass): number => {
    // A name is known wherever it stands in the shop's tree, and then its standard parents aren't
    // taken either.
    const known = own.get(name);
    if (known) return known;
    const parentId = parent ? take(parent) : 0;
    // Reads the classes again each time, since those just inserted count for the order too.
    const showOrder = nextOrder(childrenOf(classesOf(session), parentId));
    const fields = { name, namePy: initials(name), parentId, rem: '', calcPriceConfig: '' };
    // Each new class goes in with level 1 and no child, wherever it stands, so the tree needs its
    // repair once all are in.
    const { id } = insert(CLASS_KIND, { ...fields, level: 1, hasChild: 0, showOrder }, session);
    // A second class below the same new parent finds it here and doesn't insert it again.
    own.set(name, id);
    added += 1;
    return id;
  };
  const wanted = idsIn(form);
  if (!wanted.length) refuse('请选择分类');
  const taken = wanted.map((id) => take(byId.get(id) ?? refuse('没有这个标准分类')));
  repairClassTree(session);
  // Below a stopped class nobody would see them.
  setClassState(taken, 1, session);
  // Counts new parents too: a leaf taken into an empty tree gives 3, and the same leaf again gives
  // 0.
  return { val: added };
};

export default {
  'vx-config-spuStdClass-tree': () => ({ options: standardTree().options }),
  'vx-dres-copyStdClass': allow(Features.goodsClass.edit, once(copyStandard)),
} satisfies Handlers;
