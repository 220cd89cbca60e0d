import { moneyText } from '../core/texts/moneyText';
import { captioned, counted, listed } from '../core/texts/punctuation';
import type { BillFullPayWay } from './details/BillFullRecord';
import { isOnline } from './payment/onlineWays';
import { payWayName } from './payWayName';

/** How a bill was paid, in a line. What was to come by scan says whether it has. */
export const payWaysText = (payways: BillFullPayWay[]) =>
  listed(
    payways.map((way) => {
      const paid = captioned(payWayName(way) ?? '', moneyText(Number(way.money)), ':');
      return isOnline(way) ? paid + counted(way.vxCaption?.payFlag) : paid;
    }),
    '，',
  );
