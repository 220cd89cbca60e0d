import { reaction } from 'mobx';
import { useEffect } from 'react';
import { DeviceEventEmitter } from 'react-native';
import { showError } from '../../components/popup/showError';
import { stores } from '../../core/stores';
import type { Party } from '../CustomerApiSvc';
import { PartyChangeEvents } from '../PartyChangeEvents';
import type { PartyFilter } from '../PartyList';
import type { TargetType } from '../TargetType';

/**
 * The shared list of customers or suppliers on a page: loaded for as long as its kind is the current one,
 * anew whenever the conditions or one of its parties change.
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
  useEffect(() => {
    const follow = (party?: Party) => {
      if (stores.partyLists.targetType !== type) return;
      const list = stores.partyLists[type];
      const isListed = party && list.get(party.id);
      if (isListed) list.put(party);
      (isListed ? list.loadSum() : list.reload()).catch(showError);
    };
    const event = PartyChangeEvents[`${type}DidChanged`];
    const events = DeviceEventEmitter.addListener(event, follow);
    return () => events.remove();
  }, [type]);
  return stores.partyLists[type];
}
