import { ActivityEditStore, type ActivityOpening } from './ActivityEditStore';
import { activityKinds } from './activityKinds';

/** The Nth piece for less. */
export class CommonActEditStore extends ActivityEditStore {
  constructor(opening?: ActivityOpening) {
    super(activityKinds.nthPiece, opening);
  }
}
