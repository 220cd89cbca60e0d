import {
  type PaneStackState,
  type Place,
  placeOf,
  type RoleOf,
  resolvePanes,
} from './resolvePanes';

/** What a stack holds, and where each of its pages is in sight. */
export interface Shown {
  keys: string[];
  places: ReadonlyMap<string, Place>;
}

export function shownOf(
  state: PaneStackState,
  isSplit: boolean,
  roleOf: RoleOf,
  isTransparent: (key: string) => boolean,
): Shown {
  const panes = resolvePanes(state, isSplit, roleOf);
  const keys = state.routes.map(({ key }) => key);
  const places = new Map<string, Place>();
  for (const key of keys) {
    const place = placeOf(key, panes, isTransparent);
    if (place) places.set(key, place);
  }
  return { keys, places };
}

/**
 * What lies in `upper` over pages that are in sight in `lower`: opened, it comes over them, and closed
 * it uncovers them. Where pages change sides or take each other's place, nothing does.
 */
export function pagesOver(lower: Shown, upper: Shown): string[] {
  const added = [...upper.places].filter(([key]) => !lower.keys.includes(key));
  return added.filter(([, place]) => staysBeneath(lower, upper, place)).map(([key]) => key);
}

function staysBeneath(lower: Shown, upper: Shown, place: Place) {
  const inSight = [...lower.places];
  const here = inSight.filter(([, other]) => other === place);
  const covered = here.length || place !== 'window' ? here : inSight;
  return (
    covered.length > 0 &&
    covered.every(([key, from]) => {
      return upper.keys.includes(key) && (upper.places.get(key) ?? from) === from;
    })
  );
}
