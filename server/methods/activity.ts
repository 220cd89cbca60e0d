/*
 * Lists, shows, saves and stops promotions, and finds the styles that others already take. All
 * kinds share the record kind `activity` and differ by `actType`, which `listActs` and `saveAct`
 * fix for each method. Reading works out the state from the present time and adds fields for the
 * client; saving drops some of these again and sets the stored `flag` itself.
 */
import { Features } from '../../src/core/Features';
import { grouponPlatforms } from '../groupon';
import { ACT_GROUP, ACT_TYPE, actGroup, matchActs } from '../promotions';
import { flag, get, idsIn, page, type Rec, records, save, timeText } from '../record';
import { addOrEdit, allow, type Right } from '../rights';
import type { Form, Handler, Session } from '../session';

const { fullReduction, timeLimitD, buyXFreeYAct, countLimitAct } = Features;

/** The stored state of an activity as its readers know it. */
const STATE = { [ACT_GROUP.notStarted]: 1, [ACT_GROUP.running]: 3, [ACT_GROUP.ended]: 0 };
const STATE_NAMES = {
  [ACT_GROUP.notStarted]: '未开始',
  [ACT_GROUP.running]: '进行中',
  [ACT_GROUP.ended]: '已结束',
};

/**
 * The answer's `flag` replaces the stored one: an activity saved with 1 is shown with 3 while it
 * runs. Shops '11,12' become two `orgs` with the values 11 and 12, and a missing list counts as
 * '-1'.
 */
function shown(act: Rec, withGoods: boolean): Form {
  const groupFlag = actGroup(act, timeText());
  const orgs = String(act.shopIds ?? '-1')
    .split(',')
    .map((id) => ({ value: Number(id) }));
  const { spuList, ...head } = act;
  return {
    ...head,
    ...(withGoods && { spuList: spuList ?? [] }),
    flag: STATE[groupFlag],
    groupFlag,
    flagName: STATE_NAMES[groupFlag],
    orgs,
    netOrgs: { orgs },
  };
}

const listActs =
  (actType: number): Handler =>
  (form, session) => {
    const found = records('activity', { actType, searchToken: form.searchToken }, session, {
      search: ['actName'],
    })
      .map((act) => shown(act, String(form.incDetails) === '1'))
      .filter(
        ({ groupFlag }) => form.groupFlag === undefined || groupFlag === Number(form.groupFlag),
      )
      .reverse();
    // The state exists only after `shown`, so paging has to follow the filter; otherwise pages
    // would come out short and `total` wrong. A size that isn't positive returns all rows.
    const { size, offset } = page(form);
    const rows = size > 0 ? found.slice(offset, offset + size) : found;
    return { rows, total: found.length };
  };

const getAct: Handler = ({ id }, session) => shown(get('activity', id, session), true);

/** What adding and changing an activity of a kind asks. */
const RIGHTS: Record<number, { add: string; edit: string }> = {
  [ACT_TYPE.fullReduction]: fullReduction,
  [ACT_TYPE.timeLimitDiscount]: timeLimitD,
  [ACT_TYPE.buyXFreeY]: { add: buyXFreeYAct.create, edit: buyXFreeYAct.update },
  [ACT_TYPE.countPrice]: { add: countLimitAct.create, edit: countLimitAct.update },
};

/**
 * One request may name activities of several kinds, so the right is looked up for each id. A kind
 * without an entry in `RIGHTS` throws here.
 */
const stopRight: Right = (form, session) =>
  idsIn(form).map((id) => RIGHTS[get('activity', id, session).actType].edit);

/**
 * `actType` and `flag` come after the form's fields and so win over them: a form can't move an
 * activity to another kind than the one whose rights were asked.
 */
const saveAct = (actType: number) =>
  allow(
    addOrEdit(RIGHTS[actType].add, RIGHTS[actType].edit),
    save('activity', ({ fromOperation: _from, orgs: _orgs, netOrgs: _net, ...form }) => ({
      ...form,
      actType,
      flag: 1,
    })),
  );

/** The styles that take part in another activity of the same shops and time; -1 for all of them. */
function conflicts({ startDate, endDate, shopIds, actId }: Form, session: Session) {
  const shopsOf = (text: unknown) => String(text ?? '-1').split(',');
  const asked = shopsOf(shopIds);
  const others = records('activity', { flag: 1 }, session).filter((act) => {
    const shops = shopsOf(act.shopIds);
    // '11,12' and '12,13' meet in shop 12; '-1' on either side meets everything.
    const shares =
      [shops, asked].some((own) => own.includes('-1')) || shops.some((id) => asked.includes(id));
    // Two spans overlap when each starts no later than the other ends, so a shared last day
    // counts. The activity being edited doesn't conflict with itself; without an `actId` nothing
    // is left out.
    return (
      act.id !== Number(actId) && shares && act.startDate <= endDate && startDate <= act.endDate
    );
  });
  // Only `spuRange` 3 limits an activity to its `spuList`. A single other one takes all styles,
  // which makes a list pointless.
  if (others.some(({ spuRange }) => Number(spuRange) !== 3)) return [-1];
  return [
    ...new Set(others.flatMap(({ spuList = [] }) => spuList.map(({ spuId }: Form) => spuId))),
  ];
}

export default {
  'vx-act-list': listActs(ACT_TYPE.fullReduction),
  'vx-act-getById': getAct,
  'vx-act-saveFull': saveAct(ACT_TYPE.fullReduction),
  'vx-act-disable': allow(stopRight, flag('activity', 0)),
  'vx-act-fullCountPrice-list': listActs(ACT_TYPE.countPrice),
  'vx-act-fullCountPrice-save': saveAct(ACT_TYPE.countPrice),
  'vx-act-fullExempt-list': listActs(ACT_TYPE.buyXFreeY),
  'vx-act-fullExempt-get': getAct,
  'vx-act-fullExempt-save': saveAct(ACT_TYPE.buyXFreeY),
  'vx-act-timeLimitDiscountAct-list': listActs(ACT_TYPE.timeLimitDiscount),
  // No further kinds of activities are set up on this server.
  'vx-act-commonAct-list': () => ({ rows: [], total: 0 }),
  'vx-act-findConflictSpus': (form, session) => ({ rows: conflicts(form, session) }),
  'vx-config-loadFullReductionResult': (form, session) => ({
    rows: matchActs(form as Parameters<typeof matchActs>[0], session),
  }),
  'vx-qtr-groupon-platforms': (_form, session) => ({ platforms: grouponPlatforms(session) }),
} satisfies Record<string, Handler>;
