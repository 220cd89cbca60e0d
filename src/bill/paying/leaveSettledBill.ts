import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { isDuoNavigatorCapableAtLaunch } from '../../duo/isDuoNavigatorCapableAtLaunch';
import { resetDuoSceneForNewBill } from '../../duo/resetDuoSceneForNewBill';
import { pushScanOrderScreen, type ScanOrderCompletion } from '../../duo/ScanOrderCompletion';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { billKind } from '../billKinds';
import { dealGoodsPreview } from './dealGoodsPreview';
import { lookForPayment, tellUnpaid } from './settle/collectPayment';
import type { PaidOff, SettledBill } from './settle/settleBill';

/** What the page after the payment needs to know of the way there. */
export interface SuccessParams {
  type: BillType;
  subtype?: BillSubType;
  isOrder?: boolean;
  onBack?: () => void;
  successBackScreen?: string;
  scanOrderCompletion?: ScanOrderCompletion;
  duoBillEditorRouteKey?: string;
}

type Screen = Pick<ScreenProps<SuccessParams>, 'navigation' | 'route'>;

/** Who makes his first sale, or takes goods back to a supplier for the first time, has learned it. */
function reportPaidBill(type: BillType, isReturn: boolean) {
  const { report } = NewbieTaskManager.shared();
  if (type === BillType.SALE && !isReturn) report('createSalesBillPay');
  if (type !== BillType.PURCHASE || !isReturn) return;
  report(
    ...([
      'createPurBackBill',
      'createPurBackBillSelGoods',
      'createPurBackBillToPay',
      'createPurBackBillPay',
    ] as const),
  );
}

function navigateToSuccessScreen({ data, saleTrackingContext }: SettledBill, screen: Screen) {
  const { navigation, route } = screen;
  const { type, subtype, isOrder = false, duoBillEditorRouteKey, ...way } = route.params;
  const { onBack, successBackScreen, scanOrderCompletion } = way;
  const common = {
    subtype,
    data,
    saleTrackingContext,
    ...(isDuoNavigatorCapableAtLaunch && { duoBillEditorRouteKey }),
    ...NavigationUtl.put(navigation),
  };
  if (type === BillType.ORDER) {
    navigation.navigate('OrderDeliverySuccessScreen', common);
    return;
  }
  const { paidEvent } = billKind(type);
  if (paidEvent) EventBus.emit(paidEvent);
  const params = {
    ...common,
    type,
    isOrder,
    onBack,
    successBackScreen,
    scanOrderCompletion,
  };
  if (route.name === 'SaleBillPayScreen') navigation.replace('SaleBillSuccessScreen', params);
  else pushScanOrderScreen(navigation, 'BillSuccessScreen', params);
}

/**
 * Goes on from a saved bill: to its success page, or back to an empty editor without the money. Who has
 * left the payment meanwhile stays where he is, but hears of money that didn't come.
 */
export async function leaveSettledBill(
  settled: PaidOff,
  screen: Screen,
  mayMoveOn: () => boolean = () => true,
) {
  const { navigation, route } = screen;
  const { type, subtype } = route.params;
  const { awaited } = settled;
  const state = settled.isPaid ? 'paid' : await lookForPayment(awaited);
  if (state === 'paid') {
    if (!mayMoveOn()) return;
    navigateToSuccessScreen(settled, screen);
    reportPaidBill(type, settled.data.isReturn);
    if (type === BillType.PURCHASE && settled.data.val) dealGoodsPreview(settled.data.val, subtype);
    return;
  }
  await tellUnpaid(awaited, state);
  if (!mayMoveOn()) return;
  // The goods are out: their order says what is still open.
  if (type === BillType.ORDER) return NavigationUtl.goBackTo('OrderDetailsScreen', navigation);
  if (!resetDuoSceneForNewBill(screen)) navigation.goBack();
  EventBus.emit(EventTypes.BILL_AGAIN, true);
}
