/*
 * Turns the type of a quick action into an opened screen. One table gives for each offered type
 * the right to check, the event to count and the function that navigates. An unknown type or a
 * refused right ends the call before anything is tracked or opened.
 */
import { jumpToScan } from '../components/scan/jumpToScan';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import type { EventName } from '../core/usage/EventName';
import { track } from '../core/usage/track';
import { scannedBill } from '../home/search/functions/scanToStorage';
import { NavigationUtl } from '../navigation/NavigationUtl';
import type { OfferedActionType } from './offeredActions';

type Navigation = Parameters<typeof NavigationUtl.put>[0] & {
  navigate(name: string, params?: object): void;
};

interface QuickAction {
  right: string;
  event: keyof typeof EventName;
  open(navigation: Navigation): void;
}

const ACTIONS: Record<OfferedActionType, QuickAction> = {
  sale_bill: {
    right: Features.sale.add,
    event: 'UA_SALE_SAVE',
    open(navigation) {
      const tracking = { saleTrackingMode: 'new', saleTrackingEntry: 'shortcut' };
      // The tracking fields are spread last, so they win over equal keys that put returns.
      navigation.navigate('SaleBillEditor', { ...NavigationUtl.put(navigation), ...tracking });
    },
  },
  purchase_bill: {
    right: Features.purchase.add,
    event: 'UA_PUR_SAVE',
    open: (navigation) => navigation.navigate('PurchaseBillEditor', NavigationUtl.put(navigation)),
  },
  scan_storage: {
    right: Features.purchase.storage,
    event: 'UA_PUR_SCAN',
    open(navigation) {
      jumpToScan({
        params: {
          didReceivedData(text, done) {
            done(false);
            // The screen opens in a later task, after done(false) and this callback have returned.
            setTimeout(() =>
              navigation.navigate('ScanStorageScreen', { param: scannedBill(text) }),
            );
          },
        },
      });
    },
  },
};

/**
 * Looks at own keys only: "toString", which each object inherits, is refused, and so is the ''
 * that stands for a missing type.
 */
const isOffered = (type: string): type is OfferedActionType => Object.hasOwn(ACTIONS, type);

/** Opens what was chosen at the application's icon, in a widget or by a link. */
export function dealQuickAction(action: { type?: string } | undefined, navigation: Navigation) {
  const type = action?.type ?? '';
  if (!isOffered(type)) return;
  const { right, event, open } = ACTIONS[type];
  if (!PermissionSvc.hasPermissionAndShowMessage(right)) return;
  track(event, { step: 'iOS快捷' });
  open(navigation);
}
