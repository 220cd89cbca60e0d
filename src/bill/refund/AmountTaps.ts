interface Tap<Place> {
  place: Place;
  undo: () => void;
  first: { undo: () => void; filled: Place[] };
}

/**
 * What a tap on an empty amount does holds until something is typed there: then the rest is where it was. Whoever
 * comes back to where the money was at first has tapped nothing.
 */
export class AmountTaps<Place> {
  private last?: Tap<Place>;

  /** `filled` are the places that have the money before the `tap`, which `undo` takes back. */
  run(place: Place, filled: Place[], tap: () => void, undo: () => void) {
    const first = this.last?.first ?? { undo, filled };
    tap();
    this.last = { place, undo: first.filled.includes(place) ? first.undo : undo, first };
  }

  /** Something is typed, before it counts. */
  typeOn(place: Place) {
    if (this.last?.place === place) this.last.undo();
    this.end();
  }

  end() {
    this.last = undefined;
  }
}
