import { AppStorage } from '../../core/AppStorage';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { PermissionSvc } from '../../core/rights/PermissionSvc';

/** How often a reminder may open by itself. */
export interface AlertRules {
  /** 1 some times a day, 2 some times in all, 3 always. */
  alertType?: 1 | 2 | 3;
  dayNum?: number;
  totalNum?: number;
  /** Functions that the user must all be granted, parted by commas. */
  pCodes?: string;
  forceAlert?: boolean;
}

interface Showing {
  times: number;
  /** The day that is counted. */
  date?: string;
  /** The last day of the message: the count isn't needed after it. */
  endDate?: string;
}

const SHOWINGS = 'actionSettingKey';
const DELAYS = 'delaySettingKey';

const weekFromNow = () => DateUtl.daysAgo(-7);

const load = <Value>(key: string) =>
  AppStorage.load<Record<string, Value>>({ key }).catch((): Record<string, Value> => ({}));

/** The user wants reminders at this hour. */
function ifGlobalEnable() {
  const read = LocalSettings.getLocalSettingByKeyAsync;
  const [start, end] = read(LocalEventKeys.REMIND_HOURS);
  const hour = shopNow().getHours();
  return read(LocalEventKeys.AUTO_REMIND) === '1' && hour >= start && hour <= end;
}

/** Whether a reminder may open now. */
export async function canAlertByType(msgType: number, id: number, rules: AlertRules = {}) {
  const { alertType, dayNum = 0, totalNum = 0, pCodes = '', forceAlert } = rules;
  if (!forceAlert && !ifGlobalEnable()) return false;
  if (!pCodes.split(',').filter(Boolean).every(PermissionSvc.hasPermission)) return false;
  if (alertType === 3) return true;
  const today = DateUtl.currentDate();
  const delay = (await load<{ nextStr: string }>(DELAYS))[msgType];
  // One of more than a week was written under a wrong clock.
  const isPutOff = delay && today < delay.nextStr && delay.nextStr <= weekFromNow();
  if (!forceAlert && isPutOff) return false;
  const showing = (await load<Showing>(SHOWINGS))[id];
  if (!showing) return true;
  if (alertType === 1) return (showing.date === today ? showing.times : 0) < dayNum;
  return alertType === 2 && showing.times < totalNum;
}

/** Counts that a reminder was shown. */
export async function setAlertTimesByType(
  id: number,
  { alertType }: AlertRules = {},
  effectiveDateEnd = '',
) {
  const date = DateUtl.currentDate();
  const known = Object.entries(await load<Showing>(SHOWINGS));
  const showings = Object.fromEntries(
    known.filter(([, { endDate }]) => !endDate || endDate >= date),
  );
  const { times = 0, date: counted } = showings[id] ?? {};
  const isNewDay = alertType === 1 && counted !== date;
  const endDate = effectiveDateEnd.slice(0, 10);
  showings[id] = { times: isNewDay ? 1 : times + 1, date, ...(endDate && { endDate }) };
  await AppStorage.save({ key: SHOWINGS, data: showings });
}

/** The user doesn't want to hear of it for a week. */
export async function setDelayWithType(msgType: number) {
  const delays = await load<{ nextStr: string }>(DELAYS);
  delays[msgType] = { nextStr: weekFromNow() };
  await AppStorage.save({ key: DELAYS, data: delays });
}
