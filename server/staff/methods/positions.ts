import { RoleParamKeys } from '../../../src/core/parameters/RoleParamKeys';
import { Features, type FunctionNode, functionCatalogue } from '../../../src/core/rights/Features';
import { type General, generalDefaults } from '../../../src/core/rights/Generals';
import { plainName } from '../../../src/core/texts/plainName';
import { push } from '../../core/background/push';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { param, saveParam } from '../../core/params';
import { endSessionsOf } from '../../core/people/authorizations';
import { givingOwn, limitLikeOwn, mayGive } from '../../core/people/giving';
import { allow, need, rightName } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { once } from '../../core/records/once';
import { get, idsIn, list, type Rec, records, saveRecord, update } from '../../core/records/record';
import { beforeStop } from '../../core/records/stopping';
import { say } from '../../core/texts/say';
import { demoPositions } from '../demoPositions';

const holdersOf = (roleId: number, session: Session) =>
  records('hr_staff', { flag: 1 }, session).filter(({ roleIds }) =>
    String(roleIds).split(',').map(Number).includes(roleId),
  );

beforeStop('role', (stopped, session) =>
  stopped.flatMap(({ id, name }) => {
    const { length } = holdersOf(id, session);
    return length ? [`职位“${name}”还有${length}名店员，停用后他们将失去权限`] : [];
  }),
);

/** Whether a position shows each class of figures. */
function figuresOf(cols: Fields<'colAlias' | 'mode'>[] = []) {
  const modes = Object.fromEntries(
    cols.map(({ colAlias, mode }) => [colAlias, Number(mode) === 1]),
  );
  return (Object.keys(generalDefaults) as General[]).map(
    (general) => modes[general] ?? generalDefaults[general],
  );
}

const hidesOthers = (before: Rec<'role'>, after: Rec<'role'>) =>
  before.flag !== after.flag || figuresOf(before.cols).join() !== figuresOf(after.cols).join();

/**
 * The devices of the holders ask for their rights anew. Where other figures are shown or hidden, they
 * begin anew, as they hold what was loaded before.
 */
function tellHolders(before: Rec<'role'>, role: Rec<'role'>, session: Session) {
  const isOutdated = hidesOthers(before, role);
  for (const { id } of holdersOf(role.id, session)) {
    if (isOutdated && id !== session.userId) {
      endSessionsOf(id, `职位“${role.name}”的权限已变更，请重新登录`);
    } else {
      const to = { unitId: session.unitId, userId: id };
      push({ type: 'KZMessageSysParamsUpdate', body: { code: 'functions' } }, to);
    }
  }
}

function positionToChange(id: unknown, session: Session) {
  const role = get('role', id, session);
  if (role.code === 'gm') refuse('老板的权限不能修改');
  return role;
}

/** Whoever may not decide about rights sends none. */
function rightsIn(
  { funcs, cols, roleParams }: Fields<'funcs' | 'cols' | 'roleParams'>,
  session: Session,
): Partial<Rec<'role'>> {
  if (!funcs && !cols && !roleParams) return {};
  need(Features.position.permission, session);
  return { ...(funcs && { funcs }), ...(cols && { cols }) };
}

const saveRole: HandlerOf<'vx-om-role-saveWithPrivs'> = (form, session) => {
  const known = Number(form.id) > 0 ? positionToChange(form.id, session) : undefined;
  const name = String(form.name ?? known?.name ?? '').trim();
  if (!name) refuse('请输入职位名称');
  const isTaken =
    plainName(name) !== plainName(known?.name) &&
    records('role', {}, session).some((other) => plainName(other.name) === plainName(name));
  if (isTaken) refuse(`职位“${name}”已存在`);
  const fields = {
    name,
    ...(form.flag !== undefined && { flag: Number(form.flag) }),
    ...rightsIn(form, session),
  };
  const saved = givingOwn(session, () => {
    const role = known
      ? update('role', known.id, fields, session)
      : saveRecord(
          'role',
          { code: `role${Date.now()}`, funcs: [], sysFlag: 0, ...fields },
          session,
        );
    if (!known) limitLikeOwn(role, session);
    const ownSales = form.roleParams?.onlyShowOwnSales;
    if (ownSales !== undefined) {
      saveParam('role', role.id, RoleParamKeys.ONLY_SHOW_OWN_SALES, ownSales, session);
    }
    return role;
  });
  if (known) tellHolders(known, saved, session);
  return { val: saved.id };
};

/** A preset position gets back what it began with, another one begins with nothing. */
const resetRole: HandlerOf<'vx-om-role-reset'> = ({ id }, session) => {
  const role = positionToChange(id, session);
  const preset = demoPositions.find(({ code }) => Number(role.sysFlag) === 1 && code === role.code);
  const { funcs, cols } = preset ?? { funcs: [], cols: role.cols };
  const saved = givingOwn(session, () => update('role', role.id, { funcs, cols }, session));
  tellHolders(role, saved, session);
  return { val: 1 };
};

const switchTo =
  (flag: 0 | 1): Handler =>
  (form, session) => {
    const ids = idsIn(form);
    for (const id of ids) {
      const role = get('role', id, session);
      if (!flag && role.code === 'gm') refuse('老板的职位不能停用');
      const saved = givingOwn(session, () => update('role', role.id, { flag }, session));
      tellHolders(role, saved, session);
    }
    return { val: ids.length };
  };

const fullRole: HandlerOf<'vx-om-role-getWithPrivs'> = ({ id }, session) => {
  const role = get('role', id, session);
  const onlyShowOwnSales = Number(param('role', role.id, RoleParamKeys.ONLY_SHOW_OWN_SALES) ?? 0);
  return { ...role, roleParams: { onlyShowOwnSales } };
};

const named =
  (session: Session) =>
  ({ code, items }: FunctionNode): FunctionNode => ({
    code,
    value: rightName(code, session),
    ...(items && { items: items.map(named(session)) }),
  });

/** The areas in which a position may do something. */
const areasOf = ({ funcs }: Rec<'role'>) =>
  functionCatalogue
    .filter(({ code }) => funcs.some(({ id }: { id: string }) => `${id}-`.startsWith(`${code}-`)))
    .map(({ value }) => say(value));

/** What the list tells of a position: not each right, but its areas, and whether the person may put somebody into it. */
const listed = (record: Rec<'role'>, session: Session) => {
  const { funcs: _funcs, cols: _cols, ...role } = record;
  return { ...role, areas: areasOf(record), mayGive: mayGive(record, session) };
};

export default {
  'vx-func-codes': (_form, session) => ({ options: functionCatalogue.map(named(session)) }),
  'vx-om-getPositionList': list('role', { orderBy: 'id', each: listed }),
  'vx-om-role-getWithPrivs': fullRole,
  'vx-om-role-saveWithPrivs': allow(Features.position.edit, once(saveRole)),
  'vx-om-role-enable': allow(Features.position.edit, switchTo(1)),
  'vx-om-role-disable': allow(Features.position.edit, switchTo(0)),
  'vx-om-role-reset': allow([Features.position.edit, Features.position.permission], resetRole),
} satisfies Handlers;
