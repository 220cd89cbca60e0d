import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import { userAlert } from '../../components/popup/userAlert';
import { withLoading } from '../../components/popup/withLoading';
import { plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { mayWipeChangeOff } from '../../core/rights/mayWipeChangeOff';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { BillCopyAsOptions } from '../copyAs/BillCopyAsOptions';
import { copiedLines } from '../copyAs/copiedLines';
import { copiedParty } from '../copyAs/copiedParty';
import { isGiftLine } from '../giftLine';
import { mostChange } from '../sale/mostChange';
import type { BillFullLine, BillFullRecord } from './BillFullRecord';

export type Navigation = NavigationProp<ParamListBase>;

/** Prices come anew when an activity of the bill has ended. */
async function hasEndedActivity({ acts = [], details = [] }: BillFullRecord) {
  const discounts = details.flatMap(({ timeLimitDiscountActId }) => timeLimitDiscountActId || []);
  const used = [...acts.map(({ actId }) => actId), ...discounts];
  if (!used.length) return false;
  const running = await withLoading(() => stores.commonStore.getActiveActs());
  return used.some((actId) => !running.some(({ id }) => Number(id) === Number(actId)));
}

const withoutPrice = ({ price: _price, realPrice: _real, money: _money, ...line }: BillFullLine) =>
  line;

/** What was said of a voided sale stands where it is made once more, if the user may say so himself. */
function saidOfAll({ main, details = [] }: BillFullRecord, isSame: boolean) {
  const { flag, totalMoney, favorMoney = 0, otherCost = 0, rem = '' } = main;
  if (flag === 1) return { favorMoney: 0, otherCost: 0, rem: '' };
  const limit = Number(stores.commonStore.systemParam.favor_money_ceil) || 0;
  const goods = details.filter((line) => totalMoney >= 0 && line.dresBranchSpu?.special !== 1);
  const whole = plus(Math.abs(totalMoney), favorMoney);
  const most = mayWipeChangeOff() ? mostChange(limit, whole, goods) : 0;
  return { favorMoney: isSame && favorMoney <= most ? favorMoney : 0, otherCost, rem };
}

/** Makes a new sale of a saved one, with the goods that there still are. */
export async function copyBill(bill: BillFullRecord, navigation: Navigation) {
  if (!PermissionSvc.hasPermissionAndShowMessage(Features.sale.add)) return;
  const left = copiedLines(BillCopyAsOptions.SALE_BILL, bill.details);
  const hasEnded = await hasEndedActivity(bill);
  if (hasEnded) {
    await userAlert({ message: t('priceReloadWhenActChange'), confirmBtnTxt: t('copyBill') });
  }
  if (left.length !== bill.details?.length) {
    await userAlert({ message: t('invalidGoodsCantCopy') });
  }
  const party = await copiedParty(bill.main, 'customer');
  const isForAnother = party.compId !== (bill.main.compId ?? 0);
  // What somebody else agreed, the user may not agree himself.
  const { modifyPrice, addGift } = Features.sale;
  const isRepriced = hasEnded || isForAnother || !PermissionSvc.hasPermission(modifyPrice);
  const details = left.filter((line) => !isGiftLine(line) || PermissionSvc.hasPermission(addGift));
  const isSame = !hasEnded && !isForAnother && details.length === bill.details?.length;
  navigation.navigate('SaleBillEditor', {
    saleTrackingMode: 'copy',
    saleTrackingEntry: 'history',
    type: 'add',
    data: {
      ...bill,
      coups: bill.main.flag === 1 ? [] : bill.coups,
      details: isRepriced ? details.map(withoutPrice) : details,
      main: {
        ...bill.main,
        ...party,
        ...saidOfAll(bill, isSame),
        isFromCopy: true,
        copyOf: bill.main.id,
      },
    },
  });
}
