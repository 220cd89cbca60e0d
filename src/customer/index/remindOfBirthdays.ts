import { type AlertRules, canAlertByType } from '../../components/reminder/alertRules';
import { RemindType, RemindView } from '../../components/reminder/RemindView';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { openBirthdayGreetings } from '../../marketing/smsMarketing';
import { CustomerApiSvc } from '../CustomerApiSvc';

const ID = -9999;
/** For those who could have them greeted. */
const ONCE_A_DAY: AlertRules = { alertType: 1, dayNum: 1, pCodes: Features.appMarket.sms };
const NAMED = 2;

/** Tells once a day whose birthday is near, as long as no greetings go out by themselves. */
export async function remindOfBirthdays(isStillWanted: () => boolean) {
  if (stores.commonStore.unreached.sms) return;
  if (!(await canAlertByType(RemindType.birthday, ID, ONCE_A_DAY))) return;
  if (await AppMarketConfig.ifOpenBirthMsg()) return;
  const { data } = await CustomerApiSvc.customerListByBirth({
    pageNo: 1,
    pageSize: NAMED,
    jsonParam: { flag: 1, orderBy: 'birthday' },
  });
  const { rows = [], total = 0 } = data ?? {};
  if (!rows.length || !isStillWanted()) return;
  const names = listed(rows.map(({ userName }) => userName));
  RemindView.show({
    id: ID,
    msgType: RemindType.birthday,
    alertRules: ONCE_A_DAY,
    mainText: t(total > NAMED ? 'birthdaysNearOfMany' : 'birthdaysNear', { names, total }),
    onPress: openBirthdayGreetings,
  });
}
