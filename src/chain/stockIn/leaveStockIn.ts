import { offerNewCosts } from '../../bill/success/offerNewCosts';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ALREADY_SAVED } from '../../net/alreadySaved';
import type { KZError } from '../../net/KZError';
import type { StockInReply } from './ChainBillPayingStore';
import { salePriceTypes } from './salePriceTypes';

type Navigation = ScreenProps['navigation'];

const TAKEN_IN_ALREADY = -4006;
const CHANGED = -4008;

/**
 * All is in stock, or has left it. Who may set prices looks at new goods that have none, and hears which goods have come
 * at another price.
 */
export function leaveStockIn(
  navigation: Navigation,
  { totalNum }: { totalNum: number },
  { val, unpricedNum }: StockInReply,
  isChanged: boolean,
) {
  Toast.success(t(totalNum < 0 ? 'purchaseReturnSaved' : 'storageInDone'));
  NavigationUtl.goBackTo('IndexTabScreen', navigation);
  if (unpricedNum && salePriceTypes().length) {
    navigation.navigate('ChainGoodsSyncDetailsScreen', { purBillId: val });
  }
  // One that was changed may be old: its goods can cost something else by now.
  if (!isChanged) offerNewCosts({ val }).catch(() => undefined);
}

/**
 * The bill isn't any more what the user has before him: he is told, and sees it as it is. `onOver` hears
 * that nothing of the page can be saved, so that nobody asks whether to keep it.
 */
export function explainRefusal(error: unknown, navigation: Navigation, onOver: () => void) {
  showError(error);
  const { errorCode, extErrorInfo } = error as KZError;
  const { subCode } = extErrorInfo ?? {};
  const isTakenIn = subCode === TAKEN_IN_ALREADY || errorCode === ALREADY_SAVED;
  if (!isTakenIn && subCode !== CHANGED) return;
  onOver();
  EventBus.emit(EventTypes.SYNC_CHAIN_BILL);
  const beneath = ['ChainDistBillDetailScreen', 'ChainGoodsStockInScreen'];
  const places = subCode === CHANGED ? beneath : beneath.slice(1);
  const place = places.find((name) => NavigationUtl.includesRouteName(name, navigation));
  if (place) NavigationUtl.goBackTo(place, navigation);
}
