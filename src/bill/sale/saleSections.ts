/*
 * Turns the lines or the styles of a sale into one flat list, in which a head stands before the
 * rows of a promotion. `lineSections` and `styleSections` bring their two sources into one shape,
 * goods before gifts; `saleSections` sorts these into groups and lays the groups end to end. As
 * each run builds new row objects, `areSameRows` compares two lists by what they hold and not by
 * identity.
 */
import { compareShallow, compareStructural } from 'mobx';
import type { Activity, MatchedActivity } from '../../core/Activity';
import type { BillDetailItem } from '../editor/BillDetailItem';
import type { SPUItem } from '../editor/SPUItem';
import { coversGoods } from './activity';
import type { SaleEditorStore } from './SaleEditorStore';
import type { SalePromotions } from './SalePromotions';

/**
 * The head of a promotion's lines, with how far the bill reaches it. Without a promotion it sets the
 * other lines apart.
 */
export interface ActHeader {
  key: string;
  isActHeader: true;
  item: { act?: Activity; matchAct?: MatchedActivity; actDisable: boolean };
}

export interface SaleRow<Item> {
  key: string;
  isActHeader?: undefined;
  item: Item;
  /** The promotion that the goods fall under. */
  matchAct?: Activity;
  /** The cashier switched it off. */
  actDisable: boolean;
  isGift: boolean;
}

export interface StyleRow {
  item: SPUItem;
  data: BillDetailItem[];
}

interface Listed<Item> {
  key: string;
  item: Item;
  line: BillDetailItem;
  isGift: boolean;
}

/** The list of the sale: what falls under a promotion stands below its head, gifts come last. */
function saleSections<Item>(rows: readonly Listed<Item>[], promotions: SalePromotions) {
  const { billActs: acts, matchActs } = promotions;
  // The insertion order of this map is the order of the list: the promotions as `billActs` has
  // them, then the group without one.
  const groups = new Map<Activity | undefined, SaleRow<Item>[]>(acts.map((act) => [act, []]));
  groups.set(undefined, []);
  for (const { key, item, line, isGift } of rows) {
    // Gifts and lines that aren't taken are matched with no promotion. They fall into the last
    // group, where the gifts stay behind the rest because both callers pass them last.
    const isFavoured = !isGift && line.isTaken;
    // The first promotion that covers the goods wins, so a line stands under one head even where
    // several cover it.
    const act = isFavoured ? acts.find((one) => coversGoods(one, line.goodsItem)) : undefined;
    const actDisable = Boolean(act && promotions.isDisabled(act));
    groups.get(act)?.push({ key, item, matchAct: act, actDisable, isGift });
  }
  // Of 5 rows with 3 outside the promotions, 3 !== 5 sets those 3 apart by a head of their own;
  // with 5 of 5 outside, the list has no heads.
  const isGrouped = groups.get(undefined)?.length !== rows.length;
  return [...groups].flatMap(([act, own]): (ActHeader | SaleRow<Item>)[] => {
    if (!own.length) return own;
    if (!act) {
      const gap = { key: 'act-none', isActHeader: true as const, item: { actDisable: false } };
      return isGrouped ? [gap, ...own] : own;
    }
    const matchAct = matchActs.find(({ id }) => id === act.id);
    const item = { act, matchAct, actDisable: promotions.isDisabled(act) };
    return [{ key: `act-${act.id}`, isActHeader: true, item }, ...own];
  });
}

type Row = ActHeader | SaleRow<BillDetailItem> | SaleRow<StyleRow>;

function isSameRow(row: Row, former: Row) {
  if (row.isActHeader || former.isActHeader) return compareStructural(row, former);
  const { item } = row;
  // A line row holds the detail item itself, but a `StyleRow` is built anew on each run, so its
  // style and its details are compared one by one.
  const isSameItem =
    item === former.item ||
    ('data' in item &&
      'data' in former.item &&
      item.item === former.item.item &&
      compareShallow(item.data, former.item.data));
  return (
    isSameItem &&
    row.key === former.key &&
    row.matchAct === former.matchAct &&
    row.actDisable === former.actDisable
  );
}

/** A long list isn't drawn anew for an answer that changes none of its rows. */
export const areSameRows = (rows: readonly Row[], former: readonly Row[]) =>
  rows.length === former.length && rows.every((row, index) => isSameRow(row, former[index]));

export function lineSections({ details, giftDetails, promotions }: SaleEditorStore) {
  // The suffix keeps keys apart where sold goods and gifts share one: `7-false` and `7-true`.
  const rows = (lines: Map<string, BillDetailItem>, isGift: boolean) =>
    Array.from(lines, ([key, item]) => ({ key: `${key}-${isGift}`, item, line: item, isGift }));
  return saleSections([...rows(details, false), ...rows(giftDetails, true)], promotions);
}

export function styleSections({ orderedStyles, giftSPUDetails, promotions }: SaleEditorStore) {
  const rows = (styles: Iterable<[string, SPUItem]>, isGift: boolean) =>
    Array.from(styles, ([id, item]) => {
      const data = item.detailItems;
      const row: StyleRow = { item, data: item.isCollapse ? data : [] };
      // The first detail stands for the whole style when its promotion is looked up, so a style
      // that is no gift needs at least one detail.
      return { key: `${id}-${isGift}`, item: row, line: data[0], isGift };
    });
  return saleSections([...rows(orderedStyles, false), ...rows(giftSPUDetails, true)], promotions);
}
