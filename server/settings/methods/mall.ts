import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { authorizationOf } from '../../core/people/authorizations';
import { allow } from '../../core/people/rights';
import type { Session } from '../../core/people/session';
import { once } from '../../core/records/once';
import {
  belongsToShop,
  find,
  idsIn,
  insert,
  list,
  records,
  update,
} from '../../core/records/record';

belongsToShop('mallOperator');

const operators = (session: Session) =>
  records('mallOperator', { flag: 1, shopId: session.shopId }, session);

/** Nobody serves the mall twice, and only who may log in can. */
const addOperators: HandlerOf<'vx-ss-mall-oper-save'> = (form, session) => {
  const known = new Set(operators(session).map(({ staffId }) => staffId));
  for (const staffId of idsIn(form)) {
    const staff = find('hr_staff', staffId, session);
    const canServe = staff?.flag === 1 && authorizationOf(staffId, session);
    if (canServe && !known.has(staffId)) insert('mallOperator', { staffId }, session);
    known.add(staffId);
  }
  return { val: 1 };
};

const removeOperator: HandlerOf<'vx-ss-mall-oper-del'> = ({ id }, session) => {
  const operator = operators(session).find((one) => one.id === Number(id));
  if (operator) update('mallOperator', operator.id, { flag: 0 }, session);
  return { val: 1 };
};

export default {
  'vx-ss-mall-oper-list': (_form, session) => ({
    rows: operators(session).map(({ id, staffId }) => {
      const staff = find('hr_staff', staffId, session);
      return { id, staffId, name: staff?.userName, mobile: staff?.mobile };
    }),
  }),
  'vx-ss-mall-oper-save': allow(Features.funcSetting.setting, once(addOperators)),
  'vx-ss-mall-oper-del': allow(Features.funcSetting.setting, removeOperator),
  'vx-mdm-staff-listCtlLevel': list('hr_staff', {
    orderBy: 'id',
    each: ({ id, userName: name, mobile, flag }, session) => ({
      id,
      name,
      mobile,
      flag,
      authFlag: authorizationOf(id, session) ? 1 : 0,
    }),
  }),
} satisfies Handlers;
