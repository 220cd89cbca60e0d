/*
 * Shows one found function as a row, whose highlight follows the search field even before a new
 * answer is there.
 */
import { observer } from 'mobx-react-lite';
import { navigationRef } from '../../navigation/navigationRef';
import { EntryRow } from './EntryRow';
import { type FunctionItem, functionTitle } from './functions/FunctionItem';
import { useGlobalSearchStore } from './GlobalSearchContext';

export const FunctionCell = observer(function FunctionCell({ item }: { item: FunctionItem }) {
  const store = useGlobalSearchStore();

  function open() {
    const { customNavigate, targetScreen, params } = item;
    store.saveHistory();
    // A function's own way of navigating wins over its target screen; with neither, a tap only
    // saves the term.
    if (customNavigate) customNavigate(navigationRef);
    else if (targetScreen) navigationRef.navigate(targetScreen, params);
  }

  return <EntryRow title={functionTitle(item)} keyword={store.searchToken} onPress={open} />;
});
