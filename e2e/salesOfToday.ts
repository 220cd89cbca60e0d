import { dateText } from '../server/core/records/record';
import { logIn } from '../server/testShop';

/** What home says of the day. */
export function salesOfToday() {
  const days = { startDate: dateText(), endDate: dateText() };
  return logIn().ask('vx-rofa-index-diary', days).salesDiary as {
    salesBillNum: number;
    totalMoney: number;
  };
}
