import { useSyncExternalStore } from 'react';
import { endEditing } from '../components/form/endEditing';
import { Toast } from '../components/popup/Toast';
import { getMainStackState } from '../navigation/getMainStackState';
import { routeRegistry } from '../navigation/routeRegistry';
import type { ScreenProps } from '../navigation/ScreenProps';
import { askBeforeUnload } from '../platform/beforeUnload';
import { isDuoNavigatorCapableAtLaunch } from './isDuoNavigatorCapableAtLaunch';
import { refusalReason } from './refusalReason';

interface Blocker {
  /** Shown in place of the change. */
  reason: string;
}

interface UnsavedPage {
  route: { key: string; name: string };
  hasChanges(): boolean;
  /** What is typed comes back when the application begins anew. */
  isKept?(): boolean;
}

const pages = new Set<UnsavedPage>();
const listeners = new Set<() => void>();

askBeforeUnload(() => {
  // What is being typed is a change too.
  endEditing();
  return [...pages].some(({ hasChanges, isKept = () => false }) => hasChanges() && !isKept());
});

export function notifyDuoContextDraftChange() {
  for (const listener of listeners) listener();
}

/** For `useUnsavedWork`, which every page with something to lose calls. */
export function registerUnsavedPage(page: UnsavedPage): () => void {
  pages.add(page);
  notifyDuoContextDraftChange();
  return () => {
    pages.delete(page);
    notifyDuoContextDraftChange();
  };
}

export function hasUnsavedWork(routeKey: string): boolean {
  return [...pages].some(({ route, hasChanges }) => route.key === routeKey && hasChanges());
}

/**
 * What forbids to log out or to switch the shop: a page with unsaved work, wherever it stands. A page
 * that ends the session itself leaves itself out.
 */
export function getCurrentDuoContextChangeBlocker(ownRouteKey?: string): Blocker | null {
  const page = [...pages].findLast(
    ({ route, hasChanges }) => route.key !== ownRouteKey && hasChanges(),
  );
  return page ? { reason: refusalReason(page.route.name) } : null;
}

export function subscribeDuoContextDraftChanges(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** The same answer, followed while a screen shows it. */
export function useDuoContextChangeReason(ownRouteKey?: string): string | undefined {
  return useSyncExternalStore(
    subscribeDuoContextDraftChanges,
    () => getCurrentDuoContextChangeBlocker(ownRouteKey)?.reason,
  );
}

/** Whether a sale that nobody has finished lies beneath a page or beside it. */
export const hasOpenSale = ({ getState }: Pick<ScreenProps['navigation'], 'getState'>) =>
  getState().routes.some(({ key, name }) => name === 'SaleBillEditor' && hasUnsavedWork(key));

/** The same answer, followed while a screen shows it. */
export const useOpenSale = (navigation: ScreenProps['navigation']) =>
  useSyncExternalStore(subscribeDuoContextDraftChanges, () => hasOpenSale(navigation));

/** Their saves concern the list that they were opened from as a whole. */
const listKeepers = [
  'AccountEditScreen',
  'BuyXFreeYActEditScreen',
  'CheckBillEditor',
  'CommonActEditScreen',
  'CountLimitActEditScreen',
  'CouponsEditorScreen',
  'CustomerEditV2Screen',
  'FullReductionEditor',
  'GoodsEditScreen',
  'ProviderPriceRateEditScreen',
  'TLDiscountActEditor',
  'TransfersBillEditor',
  'UnitEditScreen',
];

/**
 * Asked before a list stops, deletes or otherwise changes a record by itself: it can't while such an
 * editor has unsaved work in the pane beside it. Then this says so and gives true.
 */
export function refuseWhileEditedBeside(routeKey: string): boolean {
  const keys = getMainStackState()?.routes.map(({ key }) => key) ?? [];
  const above = keys.includes(routeKey) ? keys.slice(keys.indexOf(routeKey) + 1) : [];
  const editor = [...pages].find(
    ({ route, hasChanges }) =>
      listKeepers.includes(route.name) && above.includes(route.key) && hasChanges(),
  );
  if (editor) Toast.show(refusalReason(editor.route.name));
  return Boolean(editor);
}

/**
 * Asked before a bill is saved without a payment: its result takes the place of the page beside it, which
 * doesn't give way while something is typed there. Then this says so and gives true.
 */
export function refuseWhileTypedBeside(
  { getState }: Pick<ScreenProps['navigation'], 'getState'>,
  routeKey: string,
) {
  const { routes } = getState();
  const beside = routes.slice(routes.findIndex(({ key }) => key === routeKey) + 1);
  const typed = beside.find(({ key, name }) => {
    const { role } = routeRegistry[name] ?? {};
    return role && role !== 'bill_picker' && hasUnsavedWork(key);
  });
  if (typed) Toast.show(refusalReason(typed.name));
  return Boolean(typed);
}

/** Why a quick function can't run now: it would push aside what isn't saved in one of the panes. */
export function getDuoQuickFuncDisabledReason(): string | undefined {
  return isDuoNavigatorCapableAtLaunch ? getCurrentDuoContextChangeBlocker()?.reason : undefined;
}
