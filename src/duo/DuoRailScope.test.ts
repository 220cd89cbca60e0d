/*
 * Checks which navigation paths count as business, and that unsound states yield no path at all.
 */
import { expect, test } from 'vitest';
import { getDuoRailActivePath, isDuoRailBusinessScope } from './DuoRailScope';

type State = NonNullable<Parameters<typeof getDuoRailActivePath>[0]>;

/**
 * Nests the names from the outside in: path('a', 'b') is a state with route a, whose own state
 * holds route b.
 */
function path(...names: string[]): State {
  const [name, ...rest] = names;
  return {
    index: 0,
    routes: [{ key: name, name, state: rest.length ? path(...rest) : undefined }],
  };
}

// The second path is too short, the third has the wrong root, and the last ends in an excluded
// name.
test.each<[boolean, string[]]>([
  [true, ['DrawerScreen', 'index', 'IndexTabScreen']],
  [false, ['DrawerScreen', 'index']],
  [false, ['AuthStack', 'CodeStack', 'IndexTabScreen']],
  [false, ['DrawerScreen', 'index', 'NewFeatureScreen']],
])('business is %s in %j', (isBusiness, names) => {
  expect(isDuoRailBusinessScope(path(...names))).toBe(isBusiness);
});

test.each([-1, 0.5, 1])('a state with the index %d has no active path', (index) => {
  expect(getDuoRailActivePath({ ...path('DrawerScreen'), index })).toBeNull();
});

test('a state inside itself has no active path', () => {
  const state = path('DrawerScreen');
  // The second round would meet the same state again, so without the check for repeats the walk
  // would never end.
  state.routes[0].state = state;
  expect(getDuoRailActivePath(state)).toBeNull();
});
