import { userAlert } from '../../components/popup/userAlert';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { BillFullMain } from '../details/BillFullRecord';

const REFUSED = '2';

/** Whether the shop's limit for returns has passed; the server counts alike. */
export function isLateReturn({ proDate, createdDate = proDate }: BillFullMain) {
  const { sales_backmat_expiredays, expiredays_sales_prodate } = stores.commonStore.systemParam;
  const days = Number(sales_backmat_expiredays) || 0;
  const soldOn = DateUtl.dateStr(expiredays_sales_prodate === '1' ? createdDate : proDate);
  return days > 0 && soldOn < DateUtl.daysAgo(days);
}

/** Said before anybody chooses goods and accounts: what comes too late needs a word, or stays sold. */
export async function agreeToLateReturn(main: BillFullMain) {
  if (!isLateReturn(main)) return;
  const { sales_backmat_expiredays: days, sales_back_expiredays_level } =
    stores.commonStore.systemParam;
  if (sales_back_expiredays_level === REFUSED) throw new Error(t('returnIsTooLate', { days }));
  await userAlert({ message: t('returnIsLate', { days }), confirmBtnTxt: t('continue') });
}
