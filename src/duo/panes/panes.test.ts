/*
 * Drives PaneRouter, resolvePanes and routesInUse together through short route scripts, without
 * rendering anything. `open` turns a string of steps into a stack object, which takes further
 * actions and reports names, places and routes in use as text. The tables compare that text for
 * placing, going back and narrow windows, and single tests cover outside calls, replacing and tab
 * focus.
 */
import { CommonActions, type NavigationAction, StackActions } from '@react-navigation/native';
import { expect, test } from 'vitest';
import type { RouteRole } from '../../navigation/routeRegistry';
import { PaneRouter, type PaneState } from './PaneRouter';
import { resolvePanes, routesInUse } from './resolvePanes';

// The first letter says what a route is. `t` and `g` are sheets, pickers and forms.
const roles: Record<string, RouteRole> = {
  H: 'home_root',
  L: 'business_list',
  D: 'business_detail',
  B: 'bill_editor',
  G: 'bill_picker',
  E: 'plain_editor',
  P: 'settlement',
  S: 'success',
  x: 'native_fullscreen',
};
const roleOf = (name: string) => roles[name[0]];
const routeNames = ['H', 'L', 'D', 'D2', 'B', 'G', 'E', 'P', 'S', 'x', 't', 't2', 'g'];
const config = { routeNames, routeParamList: {}, routeGetIdList: {} };

/** Opens the routes in turn: `t/L` is opened from L, others from the route before them. */
function open(steps: string, { isSplit = true, touched = '' } = {}) {
  const router = PaneRouter({
    roleOf,
    isSplit: () => isSplit,
    getTouched: () => stack.keyOf(touched),
    onReturn: (key) => stack.returned.push(stack.nameOf(key)),
  });
  const stack = {
    state: router.getInitialState(config) as PaneState,
    returned: [] as string[],
    // Takes the last route of that name, so with the same sheet open twice it means the upper one.
    keyOf: (name: string) => stack.state.routes.findLast((route) => route.name === name)?.key ?? '',
    nameOf: (key: string) => stack.state.routes.find((route) => route.key === key)?.name ?? '',
    act(action: NavigationAction, from?: string) {
      const source = from && stack.keyOf(from);
      // The action is spread last, so a source of its own wins, even an undefined one. A null
      // result means the action was not handled, and the state stays.
      const next = router.getStateForAction(stack.state, { source, ...action }, config);
      if (next) stack.state = next as PaneState;
      return stack;
    },
    focus(name: string) {
      stack.state = router.getStateForRouteFocus(stack.state, stack.keyOf(name));
    },
    names: () => stack.state.routes.map(({ name }) => name).join(' '),
    // Writes `left | right`, then what lies over both, then the window, joined by ` < ` with empty
    // parts dropped. A bill alone on the left reads `B |`.
    shown(split = isSplit) {
      const panes = resolvePanes(stack.state, split, roleOf);
      const text = (keys: string[]) => keys.map(stack.nameOf).join(' ');
      const sides = panes.left.length ? `${text(panes.left)} | ${text(panes.right)}` : '';
      return [sides.trim(), text(panes.over), text(panes.window)].filter(Boolean).join(' < ');
    },
    inUse: () =>
      routesInUse(resolvePanes(stack.state, isSplit, roleOf))
        .map(stack.nameOf)
        .join(' '),
  };
  // The first step is skipped because the router already starts on H.
  for (const step of steps.split(' ').slice(1)) {
    const [name, from = stack.state.routes.at(-1)?.name] = step.split('/');
    stack.act(CommonActions.navigate(name), from);
  }
  return stack;
}

// Columns: what is shown, the steps, the places, the routes in use. In `H L D t/L` the last two
// pages are L and D, and t lies over L, so the left reads `L t` and t and D take touches.
test.each([
  ['home alone covers both', 'H', 'H', 'H'],
  ['a list stands beside home', 'H L', 'H | L', 'H L'],
  ['a record beside its list', 'H L D', 'L | D', 'L D'],
  ['another record takes its place', 'H L D D2/L', 'L | D2', 'L D2'],
  ['what a record opens moves it to the left', 'H L D D2/D', 'D | D2', 'D D2'],
  ['a sheet lies over the page that opened it', 'H L D t/L', 'L t | D', 't D'],
  ['on the right as well', 'H L D t/D', 'L | D t', 'L t'],
  ['a record opened from a sheet', 'H L D t/L D2/t', 'L t | D2', 't D2'],
  ['a bill waits for its goods', 'H L B', 'B |', 'B'],
  ['a bill and its goods', 'H L B G', 'B | G', 'B G'],
  ['each has sheets of its own', 'H B G t/B g/G', 'B t | G g', 't g'],
  ['the same sheet on both sides', 'H B G t/B t/G', 'B t | G t', 't t'],
  ['a bill that is being paid is locked', 'H B G P/B', 'B | P', 'P'],
  ['and stays so beside its result', 'H B G P/B S/P', 'B | S', 'S'],
  ['and while something covers its payment', 'H B G P/B L/P D/L', 'B | D', 'D'],
  ['a delivery that is being paid is locked too', 'H L E P', 'E | P', 'P'],
  ['the camera covers everything', 'H L D x/L', 'L | D < x', 'x'],
  ['and so does what it opens', 'H L D x/L t/x', 'L | D < x t', 't'],
  ['a record found by the camera', 'H L x D/x', 'L | D', 'L D'],
])('%s', (_what, steps, shown, inUse) => {
  const stack = open(steps);
  expect(stack.shown()).toBe(shown);
  expect(stack.inUse()).toBe(inUse);
});

test.each([
  ['a page on the left takes along what stands beside it', 'H L D', 'L', 'H'],
  ['a record goes alone', 'H L D t/L', 'D', 'H L t'],
  ['a sheet goes alone', 'H L t D/L', 't', 'H L D'],
  ['a sheet takes along what it opened', 'H L t D/t', 't', 'H L'],
  ['the back key closes what was opened last', 'H L D', undefined, 'H L'],
  ['a goods picker is no step back from its bill', 'H L B G', undefined, 'H L'],
  ['but its sheet is', 'H L B G g', undefined, 'H L B G'],
])('back: %s', (_what, steps, from, left) => {
  // L counts as touched in all rows, yet without a source going back from `H L D` closes D, not L.
  expect(open(steps, { touched: 'L' }).act(CommonActions.goBack(), from).names()).toBe(left);
});

// With L touched, D2 opens as if from L and takes D's place; with D touched, it is added after D.
// A pop for L closes D too, which stands beside it.
test('calls from outside act for the pane touched last', () => {
  expect(open('H L D', { touched: 'L' }).act(CommonActions.navigate('D2')).names()).toBe('H L D2');
  expect(open('H L D', { touched: 'D' }).act(CommonActions.navigate('D2')).names()).toBe(
    'H L D D2',
  );
  expect(open('H L D', { touched: 'L' }).act(StackActions.pop()).names()).toBe('H');
});

// Both rows open D while t is in front, but not as t's own page. Had t opened it, closing t would
// take D along, as in the table above.
test.each([
  ['the rail', { isFromOutside: true }],
  ['a message', { source: undefined }],
])('a page that %s opens stays when the picker beside it closes', (_who, from) => {
  const stack = open('H B t/B', { touched: 't' });
  stack.act({ ...CommonActions.navigate('D'), source: stack.keyOf('t'), ...from });
  expect(stack.act(CommonActions.goBack(), 't').shown()).toBe('B | D');
});

test('a form that was closed while it saved takes no other page with it', () => {
  const stack = open('H L D t/D');
  // The key is kept from before the first closing, so the second goBack names a route that is gone
  // and must change nothing.
  const source = stack.keyOf('t');
  stack.act({ ...CommonActions.goBack(), source });
  expect(stack.names()).toBe('H L D');
  stack.act({ ...CommonActions.goBack(), source });
  expect(stack.names()).toBe('H L D');
});

test('one screen can take the place of another on either side', () => {
  expect(open('H L D').act(StackActions.replace('D2'), 'D').shown()).toBe('L | D2');
  // The picker goes with the replaced bill: were G still there, it would hold one of the two
  // sides.
  expect(open('H B G').act(StackActions.replace('L'), 'B').shown()).toBe('H | L');
  expect(open('H L D t/L').act(StackActions.replace('t2'), 't').shown()).toBe('L t2 | D');
});

test('a tab of the home page leaves what stands beside it, and closes what covers it', () => {
  const beside = open('H L');
  beside.focus('H');
  expect([beside.names(), beside.returned]).toEqual(['H L', []]);
  const covered = open('H L D');
  covered.focus('H');
  // Focusing H leaves the state as it is and only reports L, the page to be closed, through
  // onReturn. In `H L` nothing is reported, since H is in sight.
  expect([covered.names(), covered.returned]).toEqual(['H L D', ['L']]);
});

test.each([
  ['H L D', 'D'],
  ['H L D t/L', 'D t'],
  ['H B G', 'G'],
])('%s in a narrow window shows %s', (steps, shown) => {
  // The stack is built split and then resolved for one page. The sheet t, opened from L, now lies
  // over D, the last page.
  expect(open(steps).shown(false)).toBe(shown);
});

// A route without a role lies over whatever was in front: after x that is the window, hence `B < x
// t`. Once D follows the camera, D is the last page and x, now below it, is no longer listed.
test.each([
  ['the camera', 'H B x t', 'B < x t', 't'],
  ['a page that the camera opened', 'H B x D t', 'D t', 't'],
  ['a page', 'H B t', 'B t', 't'],
])('with room for one page, what %s opens lies over it', (_what, steps, shown, inUse) => {
  const stack = open(steps, { isSplit: false });
  expect([stack.shown(), stack.inUse()]).toEqual([shown, inUse]);
});
