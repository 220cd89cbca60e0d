import { useEffect } from 'react';
import { atMostEvery } from '../core/loading/atMostEvery';
import { KZMessageType } from './KZMessageType';
import { BETWEEN_UPDATES_MS, pushMessageCenter } from './pushMessageCenter';

/** Does something after other tills have sold, bought or moved goods, but not for each of their bills. */
export function useShopUpdates(follow: () => unknown) {
  useEffect(() => {
    const updates = atMostEvery(BETWEEN_UPDATES_MS, follow);
    const observing = pushMessageCenter.addObserver(
      updates.run,
      KZMessageType.KZMessageQuilloIndexUpdate,
    );
    return () => {
      updates.stop();
      pushMessageCenter.removeObserver(observing);
    };
  }, [follow]);
}
