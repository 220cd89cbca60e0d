/*
 * Reads and saves who is told of payments. The read joins one stored setting with the shops and
 * staff whose flag is 1 and gives each person a flag of his own; the save keeps the same four
 * fields and asks for the right to the general settings.
 */
import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, may } from '../../core/people/rights';
import type { Session } from '../../core/people/session';
import { onlyFields } from '../../core/records/onlyFields';
import { records, saveSetting, settingOf } from '../../core/records/record';

const SETTING = 'notifyFlag payFlowQry payFlowQryPreMinutes staffIds';

function staffSeen(session: Session) {
  // Without the right the staff shrinks to the person himself, yet the shops are all still listed,
  // with empty `staffs` where he doesn't belong.
  const seesAll = may(Features.funcSetting.setting, session);
  return records('hr_staff', { flag: 1 }, session).filter(
    ({ id }) => seesAll || id === session.userId,
  );
}

/**
 * Who hears of payments with the shop's printed code, and may look them up. Whoever doesn't set it
 * learns only about himself.
 */
const payNotice: HandlerOf<'vx-rofa-payNotifyConfig'> = (_form, session) => {
  const {
    notifyFlag = 0,
    payFlowQry = 0,
    payFlowQryPreMinutes = 10,
    staffIds,
  } = settingOf('payNotice', session);
  const staff = staffSeen(session);
  // Ids are compared as text: '12,15' marks persons 12 and 15. While nothing is stored the list is
  // [''], which matches no id.
  const chosen = String(staffIds ?? '').split(',');
  return {
    notifyFlag,
    payFlowQry,
    payFlowQryPreMinutes,
    shopStaffsList: records('shop', { flag: 1 }, session).map(({ id, name }) => ({
      shopId: id,
      shopName: name,
      staffs: staff
        .filter(({ shopId }) => shopId === id)
        .map((person) => ({
          id: person.id,
          userName: person.userName,
          notifyFlag: chosen.includes(String(person.id)) ? 1 : 0,
        })),
    })),
  };
};

export default {
  'vx-rofa-payNotifyConfig': payNotice,
  'vx-rofa-payNotifyConfig-save': allow(Features.funcSetting.setting, (form, session) =>
    saveSetting('payNotice')(onlyFields(form, SETTING), session),
  ),
} satisfies Handlers;
