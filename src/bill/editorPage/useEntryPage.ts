import { StackActions } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { EntryPage, PageDraft } from '../editor/EntryPages';
import { type FilledBill, takeOnTheWay } from './takePickedGoods';
import { useScannerOverBill } from './useScannerOverBill';

interface Options
  extends Pick<ScreenProps, 'navigation' | 'route'>,
    Pick<EntryPage, 'hasEntries' | 'commit'> {
  /** Where a page proposes something that nobody misses who goes back. */
  hasGoods?: EntryPage['hasGoods'];
  /** The bill for which something is entered. */
  bill: FilledBill;
  /** Opens the page again as it stands, beside the parameters that can be written down. */
  draft?: () => Omit<PageDraft, 'name'>;
}

/**
 * For a page on which something is entered for a bill, until a button puts it there. Whoever goes back
 * is asked, whoever pays the bill or puts it aside takes it along, and the page ends with its bill.
 * Gives what closes the page once the bill has the entries.
 */
export function useEntryPage(options: Options) {
  const { navigation, route, bill, hasEntries } = options;
  const { key, name } = route;
  const latest = useRef(options);
  latest.current = options;
  const isDone = useRef(false);

  const close = useCallback(() => {
    isDone.current = true;
    const { key: target, routes } = navigation.getState();
    const isOpen = routes.some((one) => one.key === key);
    if (isOpen) navigation.dispatch({ ...StackActions.pop(), source: key, target });
  }, [navigation, key]);

  useEffect(() => {
    const page: EntryPage = {
      hasEntries: () => !isDone.current && latest.current.hasEntries(),
      hasGoods() {
        const { hasGoods = latest.current.hasEntries } = latest.current;
        return !isDone.current && hasGoods();
      },
      commit: () => latest.current.commit(),
      close,
      draft() {
        const draft = latest.current.draft?.();
        return draft && { name, ...draft };
      },
    };
    bill.entryPages.join(page);
    return () => bill.entryPages.leave(page);
  }, [bill, close, name]);

  useScannerOverBill(bill);

  useUnsavedWork({
    navigation,
    route,
    hasChanges: () => !isDone.current && hasEntries(),
    giveWay: (action) => takeOnTheWay(bill, action),
    keepsWork: true,
  });
  return close;
}
