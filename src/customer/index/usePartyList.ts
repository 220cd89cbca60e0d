import { reaction } from 'mobx';
import { useEffect } from 'react';
import { showError } from '../../components/popup/showError';
import { stores } from '../../core/stores';
import type { PartyFilter } from '../PartyList';
import type { TargetType } from '../TargetType';

/**
 * The shared list of customers or suppliers on a page: loaded for as long as its kind is the current one,
 * anew whenever the conditions change.
 */
export function usePartyList(type: TargetType, query: () => PartyFilter) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the reaction follows what `query` reads
  useEffect(
    () =>
      reaction(
        () => ({ isCurrent: stores.partyLists.targetType === type, asked: query() }),
        ({ isCurrent, asked }) => {
          if (isCurrent) stores.partyLists[type].find(asked).catch(showError);
        },
        {
          fireImmediately: true,
          equals: (a, b) => JSON.stringify(a) === JSON.stringify(b),
        },
      ),
    [type],
  );
  return stores.partyLists[type];
}
