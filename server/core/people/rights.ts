import { Features, functionCodes, functionName } from '../../../src/core/rights/Features';
import { type General, Generals, generalDefaults } from '../../../src/core/rights/Generals';
import type { Fields } from '../forms/form';
import { caption } from '../records/captions';
import { isOwnSave, type Keyed } from '../records/once';
import { find, type Rec } from '../records/record';
import { checkSeen } from '../records/seen';
import { showPeople } from '../records/sight';
import { alsoCalled, say } from '../texts/say';
import { type Form, type Handler, refuse, type Session } from './session';

/** The positions that somebody holds, whether they are in use or not. */
export const rolesHeldBy = (staff: Rec<'hr_staff'> | undefined, session: Session) =>
  String(staff?.roleIds ?? '')
    .split(',')
    .flatMap((id) => find('role', id, session) ?? []);

/** The positions that the person holds and that are in use. */
export const rolesOf = (session: Session) =>
  rolesHeldBy(find('hr_staff', session.userId, session), session).filter(({ flag }) => flag === 1);

/** The codes of all functions that the person may use. */
export function functionsOf(session: Session): string[] {
  if (session.isBoss) return functionCodes;
  const granted = rolesOf(session).flatMap(({ funcs = [] }) => funcs as { id: string }[]);
  return [...new Set(granted.map(({ id }) => String(id)))];
}

export const may = (feature: string, session: Session) => functionsOf(session).includes(feature);

/** Whether positions show a class of figures: one of several is enough. */
export function showsFigure(general: General, roles: Rec<'role'>[]) {
  const modes = roles.flatMap(({ cols = [] }) =>
    (cols as { colAlias: string; mode: unknown }[])
      .filter(({ colAlias }) => colAlias === general)
      .map(({ mode }) => Number(mode)),
  );
  return modes.length ? modes.includes(1) : generalDefaults[general];
}

/** Whether a class of figures is shown to the person. */
export const maySee = (general: General, session: Session) =>
  session.isBoss || showsFigure(general, rolesOf(session));

showPeople({
  suppliers: (session) => maySee(Generals.provider, session),
  brands: (session) => maySee(Generals.brand, session),
  // Nobody is logged in on the pages that customers open, each of them his own.
  customers: (session) => !session.userId || may(Features.customer.query, session),
  numbers: (session) => !session.userId || may(Features.customer.checkPhone, session),
});

/** The rights to see or change one of the prices, by its number. */
const PRICE_OF = new Map(
  Object.entries(Features.goods).flatMap(([operation, code]): [string, string][] => {
    const [, price] = /stdprice(\d)$/i.exec(operation) ?? [];
    return price ? [[code, price]] : [];
  }),
);

/** What the catalogue calls a function. Shops know their prices by the names that they gave them. */
export const rightName = (feature: string, session: Session) =>
  alsoCalled(
    say(functionName(feature) ?? ''),
    caption('priceType', PRICE_OF.get(feature), session),
  );

/** Whoever may not do it hears which right it takes, and so which colleague can. */
function refuseWithout(feature: string, session: Session): never {
  const name = rightName(feature, session);
  if (!name) refuse('您当前暂无该权限');
  refuse(`您当前暂无该权限，需要有“${name}”权限的同事办理`);
}

/** Refuses who lacks a right; the application doesn't offer them the action either. */
export function need(feature: string, session: Session) {
  if (!may(feature, session)) refuseWithout(feature, session);
}

/** The same for what several pages show, each with a right of its own. */
export function needAny(features: string[], session: Session) {
  const known = functionsOf(session);
  if (!features.some((feature) => known.includes(feature))) refuseWithout(features[0], session);
}

export const anyOf = (features: string[]) => (_form: unknown, session: Session) => {
  needAny(features, session);
  return [];
};

/** What a call asks: the code of one function or several, none for everybody who is logged in. */
export type Right = string | string[] | ((form: Form, session: Session) => string | string[]);

/** For what concerns only the person itself, or what nobody is kept from. */
export const everybody: Right = () => [];

export const bossOnly: Right = (_form, session) =>
  session.isBoss ? [] : refuse('您当前暂无该权限');

/**
 * Whether a form changes what was there before. Who has just saved something without hearing of it may
 * still correct it, as if he had typed it so.
 */
export const isEdit = (form: Keyed, id: unknown, session: Session) =>
  Number(id) > 0 && !isOwnSave(form, id, session);

type Holding = Fields<'main' | 'userCust' | 'org' | 'id'>;

/** All that a form may mean by the record that it changes. */
const idsOf = ({ main, userCust, org, id }: Holding) =>
  [main?.id, userCust?.id, org?.id, id].filter((one) => Number(one) > 0);

/** Adding and changing are two rights; a form can hold several records. */
export const addOrEdit =
  (add: string, edit: string) => (form: Holding & Keyed & Fields<'list'>, session: Session) => {
    const several = [form.list ?? []].flat();
    // A list, even an empty one, doesn't hide what the form says beside it.
    const records = several.length && !idsOf(form).length ? several : [form, ...several];
    return records.map((record) =>
      idsOf(record).some((id) => isEdit(form, id, session)) ? edit : add,
    );
  };

/** A method for those who have the right. Whatever isn't allowed to anybody can only read. */
export function allow<Sent extends object = Form>(
  right: Right,
  handler: Handler<Sent>,
): Handler<Sent> {
  const allowed: Handler<Sent> = (form, session) => {
    const needed = typeof right === 'function' ? right(form, session) : right;
    for (const feature of [needed].flat()) need(feature, session);
    checkSeen(form, session);
    return handler(form, session);
  };
  return Object.assign(allowed, { isAllowed: true });
}
