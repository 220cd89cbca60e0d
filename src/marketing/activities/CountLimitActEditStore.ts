import { ActivityEditStore, type ActivityOpening } from './ActivityEditStore';
import { activityKinds } from './activityKinds';

/** So many pieces for a price. */
export class CountLimitActEditStore extends ActivityEditStore {
  constructor(opening?: ActivityOpening) {
    super(activityKinds.countPrice, opening);
  }
}
