import { atMostEvery } from '../core/loading/atMostEvery';
import { KZMessageType } from './KZMessageType';
import { BETWEEN_UPDATES_MS, pushMessageCenter } from './pushMessageCenter';

/** Does something after other tills have sold, bought or moved goods, but not for each of their bills. Gives what ends it. */
export function followShop(follow: () => unknown) {
  const updates = atMostEvery(BETWEEN_UPDATES_MS, follow);
  const observing = pushMessageCenter.addObserver(
    updates.run,
    KZMessageType.KZMessageQuilloIndexUpdate,
  );
  return () => {
    updates.stop();
    pushMessageCenter.removeObserver(observing);
  };
}
