/*
 * Reads and saves the setting for payment notices, and answers it as a tree of shops with their
 * staff. The setting keeps chosen staff as one comma-separated text, which is turned into a flag
 * on each person here.
 */
import { Features } from '../../src/core/Features';
import { records, saveSetting, settingOf } from '../record';
import { allow } from '../rights';
import type { Form, Handler, Session } from '../session';

const staffOf = (shopId: number, session: Session) =>
  records('hr_staff', { flag: 1 }, session)
    .filter((staff) => staff.shopId === shopId)
    .map(({ id, userName, mobile }) => ({ id, userName, mobile }));

/** Who hears of payments with the shop's printed code, and may look them up. */
const payNotice: Handler = (_form, session) => {
  const {
    notifyFlag = 0,
    payFlowQry = 0,
    payFlowQryPreMinutes = 10,
    staffIds,
  } = settingOf('payNotice', session) as Form;
  // Whole entries are compared as text: "3,12" marks staff 3 and 12, but not 1 or 2.
  const chosen = String(staffIds ?? '').split(',');
  return {
    notifyFlag,
    payFlowQry,
    payFlowQryPreMinutes,
    shopStaffsList: records('shop', { flag: 1 }, session).map(({ id, name }) => ({
      shopId: id,
      shopName: name,
      staffs: staffOf(id, session).map((staff) => ({
        ...staff,
        notifyFlag: chosen.includes(String(staff.id)) ? 1 : 0,
      })),
    })),
  };
};

export default {
  'vx-rofa-payNotifyConfig': payNotice,
  'vx-rofa-payNotifyConfig-save': allow(Features.funcSetting.setting, saveSetting('payNotice')),
} satisfies Record<string, Handler>;
