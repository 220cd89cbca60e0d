import { ActivityEditStore, type ActivityOpening } from './ActivityEditStore';
import { activityKinds } from './activityKinds';

/** Pieces that are free when others are bought. */
export class BuyXFreeYActEditStore extends ActivityEditStore {
  constructor(opening?: ActivityOpening) {
    super(activityKinds.buyXFreeY, opening);
  }
}
