// @vitest-environment jsdom
import { NavigationContainer, StackActions } from '@react-navigation/native';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useEffect } from 'react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DuoMeasuredLayoutContext } from '../../components/theme/DuoMeasuredLayout';
import { createSideTabNavigator } from '../../navigation/createSideTabNavigator';
import { createNavigationRef } from '../../navigation/navigationRef';
import { routeRegistry } from '../../navigation/routeRegistry';
import type { Screen, ScreenProps } from '../../navigation/ScreenProps';
import { stepBack } from '../../navigation/stepBack';
import { stillness } from '../../platform/stillness';
import { inPane } from './inPane';
import { createPaneStack } from './PaneStack';

// The real value is settled once, when its module loads, so the whole module is replaced before
// the stack is imported.
vi.mock('../isDuoNavigatorCapableAtLaunch', () => ({ isDuoNavigatorCapableAtLaunch: true }));

const insets = { top: 0, left: 0, right: 0, bottom: 0 };
const Stack = createPaneStack();
const lists = new Set(['Records', 'Record']);
/**
 * While this is false the form refuses to close, as a page with a question would. The listener
 * reads it at each event, so a test can change the answer while the form is open.
 */
let mayLeave = true;

function Form({ navigation }: ScreenProps) {
  useEffect(
    () => navigation.addListener('beforeRemove', (event) => mayLeave || event.preventDefault()),
    [navigation],
  );
  return <Text>表单</Text>;
}

/** A list, and a record beside it where there is room. */
function open(width = 1216, Home: Screen = () => <Text>记录</Text>) {
  const ref = createNavigationRef();
  // The safe area and the measured layout share this frame. A width of 1216 has room for two
  // panes, 600 for one.
  const frame = { x: 0, y: 0, width, height: 800 };
  render(
    <SafeAreaProvider initialMetrics={{ frame, insets }}>
      <DuoMeasuredLayoutContext value={frame}>
        <NavigationContainer ref={ref as never}>
          <Stack.Navigator businessRouteNames={lists}>
            <Stack.Screen name="Records" component={Home as never} />
            <Stack.Screen name="Record">{() => <Text>一条</Text>}</Stack.Screen>
            <Stack.Screen name="Bill">{() => <Text>单据</Text>}</Stack.Screen>
            <Stack.Screen name="Camera" options={{ presentation: 'transparentModal' }}>
              {() => <Text>相机</Text>}
            </Stack.Screen>
            <Stack.Screen
              name="Form"
              component={Form as never}
              options={{ gestureEnabled: true }}
            />
            <Stack.Screen name="Sheet" options={{ presentation: 'transparentModal' }}>
              {() => <Text>面板</Text>}
            </Stack.Screen>
          </Stack.Navigator>
        </NavigationContainer>
      </DuoMeasuredLayoutContext>
    </SafeAreaProvider>,
  );
  // Each test therefore starts with Record opened from Records. Nothing waits here, so at 600 the
  // record is still moving when open returns.
  act(() => ref.navigate('Record'));
  return ref;
}

/** What is in sight, the lowest first: `~` is moving, and nobody can use what stands in brackets. */
function seen() {
  // The matches come in document order, which puts the lowest page first.
  const all = screen.queryAllByText(/记录|一条|单据|表单|面板|相机/).map((text) => {
    const page = text.parentElement as HTMLElement;
    const pane = page.parentElement as HTMLElement;
    // A page can stay mounted in a pane that isn't displayed. The empty list disappears in flat.
    if (getComputedStyle(pane).display === 'none') return [];
    // MovingPage sets opacity or transform only while the page has a motion or is pushed, so
    // either one means that it moves.
    const isMoving = page.style.opacity || page.style.transform;
    const name = `${isMoving ? '~' : ''}${text.textContent}`;
    return pane.getAttribute('aria-hidden') === 'true' ? `(${name})` : name;
  });
  return all.flat().join(' ');
}

/**
 * Runs the moves and the timeouts that end them, inside act so that React has taken in their state
 * changes before the next look.
 */
const wait = () => act(() => vi.runAllTimers());

beforeEach(() => {
  vi.useFakeTimers();
  // afterEach leaves motion switched off, so it has to be switched on for each test here.
  stillness.isWanted = false;
  mayLeave = true;
});
afterEach(() => {
  // The pages unmount while the clock is still fake; otherwise timers begun on it would be cleared
  // on the real one.
  cleanup();
  stillness.isWanted = true;
  vi.useRealTimers();
});

// The three strings are what is seen on arrival, after the move and right after going back. In the
// end the form hides the record, while the transparent sheet leaves it in sight but out of use.
test.each([
  ['a form', 'Form', '记录 (一条) ~表单', '记录 表单', '记录 一条 (~表单)'],
  ['a sheet', 'Sheet', '记录 (一条) ~面板', '记录 (一条) 面板', '记录 一条 (~面板)'],
])('%s comes over its page and goes, and nobody waits for it', (_what, name, ...steps) => {
  const ref = open();
  expect(seen()).toBe('记录 一条');
  act(() => ref.navigate(name));
  const arriving = seen();
  wait();
  const there = seen();
  act(() => ref.goBack());
  // Right after goBack the record can be used again, and it is the leaving page that stands in
  // brackets.
  expect([arriving, there, seen()]).toEqual(steps);
  wait();
  expect(seen()).toBe('记录 一条');
});

test('what takes the place of another page, and what stands beside one, is there at once', () => {
  const ref = open();
  act(() => ref.navigate('Form'));
  act(() => ref.dispatch(StackActions.replace('Sheet')));
  expect(seen()).toBe('记录 (一条) 面板');
  act(() => ref.goBack());
  // The next step ends what is still on its way.
  act(() => ref.navigate('Form'));
  // The sheet was still leaving when the form opened. Had it been kept, (~面板) would show here.
  expect(seen()).toBe('记录 (一条) ~表单');
  // Records is in the stack already, so this goes back to it, and the pages above close without a
  // move.
  act(() => ref.navigate('Records'));
  expect(seen()).toBe('记录');
});

test('with room for one page it comes over the last, and a bill that closes is gone at once', () => {
  // Gives Bill its role only: what is shown still comes from the Stack.Screen of that name.
  routeRegistry.Bill = { role: 'bill_editor', screen: () => null };
  const ref = open(600);
  expect(seen()).toBe('(记录) ~一条');
  wait();
  act(() => ref.goBack());
  expect(seen()).toBe('记录 (~一条)');
  act(() => ref.navigate('Bill'));
  // The record was still on its way out, and opening the bill ends that at once.
  expect(seen()).toBe('(记录) ~单据');
  wait();
  act(() => ref.goBack());
  expect(seen()).toBe('记录');
});

test('who wants less motion gets none', () => {
  // Set before anything is rendered. No step below waits, so a move of any length would show as ~.
  stillness.isWanted = true;
  const ref = open();
  act(() => ref.navigate('Form'));
  expect(seen()).toBe('记录 表单');
  act(() => ref.goBack());
  expect(seen()).toBe('记录 一条');
});

test('the back key leaves the page that was opened last, whatever the one beside it had in front before', () => {
  const Tab = createSideTabNavigator();
  const Home = inPane(() => (
    <Tab.Navigator>
      <Tab.Screen name="Today">{() => <Text>记录</Text>}</Tab.Screen>
      <Tab.Screen name="Diary">{() => <Text>单据</Text>}</Tab.Screen>
    </Tab.Navigator>
  ));
  const ref = open(1216, Home);
  act(() => ref.navigate('Diary'));
  act(() => ref.navigate('Record'));
  const steps = [1, 2, 3].map(() => {
    let isTaken = false;
    act(() => {
      isTaken = stepBack(ref);
    });
    // Read after act, when the step has taken effect. A step that finds nothing to leave gives
    // false in place of a name.
    return isTaken && ref.getCurrentRouteName();
  });
  // Record was opened last and closes first, which leaves Diary in front; then the tabs go back to
  // Today, and the third step has nowhere to go.
  expect(steps).toEqual(['Diary', 'Today', false]);
});

/** A finger on the form, from one place to another. */
function push(from: number, to: number) {
  const form = screen.getByText('表单');
  fireEvent.mouseDown(form, { clientX: from, clientY: 300 });
  // The first move, of 20, is past the 10 from which MovingPage takes the finger; the second
  // carries the page along.
  for (const x of [from + 20, to]) {
    // PanResponder works out the speed from the time between moves, so the clock goes on with the
    // finger.
    vi.advanceTimersByTime(20);
    fireEvent.mouseMove(form, { clientX: x, clientY: 300 });
  }
}

const drop = () => fireEvent.mouseUp(screen.getByText('表单'));

test('a finger pushes the newest page aside, unless it has a question first', () => {
  const ref = open();
  act(() => ref.navigate('Form'));
  wait();
  // A start at 800 is outside the 50 from the page's left edge in which a push may begin, so the
  // page stays. The start at 620 below is inside.
  push(800, 1100);
  expect(seen()).toBe('记录 表单');
  drop();
  push(620, 1100);
  // However long he looks at what lies beneath.
  wait();
  expect(seen()).toBe('记录 (一条) ~表单');
  mayLeave = false;
  // The push is far enough to close the page, but the form refuses, so close answers false and
  // MovingPage puts the page back.
  drop();
  wait();
  expect(seen()).toBe('记录 表单');
  push(620, 1100);
  // This may change with the finger still down, as MovingPage calls close only on release.
  mayLeave = true;
  drop();
  wait();
  expect(seen()).toBe('记录 一条');
});

test('a page that is pushed again on its way back stays under the finger', () => {
  const ref = open();
  act(() => ref.navigate('Form'));
  wait();
  // The last 5 in 20 ms count as a toss of 5 / 20 * 300 = 75. That stays short of half the page's
  // width, so letting go sends the page back.
  push(620, 645);
  drop();
  // There is no wait before this push, so the timeout that ends the way back is still pending. The
  // new grant clears it; otherwise it would reset isPushed during the wait below, and the page
  // would jump into place under the finger.
  push(620, 645);
  wait();
  expect(seen()).toBe('记录 (一条) ~表单');
  drop();
  wait();
  expect(seen()).toBe('记录 表单');
});

test('a page is back in its place when something has come over it under the finger', () => {
  const ref = open();
  act(() => ref.navigate('Form'));
  wait();
  push(620, 1100);
  act(() => ref.navigate('Sheet'));
  // MovingPage keeps its pan handlers while it is pushed, even without a swipe, so the release
  // still reaches the form beneath the sheet. With no close to call, it goes back to its place.
  drop();
  wait();
  expect(seen()).toBe('记录 (表单) 面板');
});

test('nothing goes on with a payment or a camera that has been closed', () => {
  routeRegistry.Camera = { role: 'native_fullscreen', screen: () => null };
  const ref = open();
  act(() => ref.navigate('Camera'));
  wait();
  // Camera is a transparentModal like Sheet, but its role puts both panes out of use, not just the
  // one it was opened from.
  expect(seen()).toBe('(记录) (一条) 相机');
  act(() => ref.goBack());
  // Seen without a wait: a sheet would still be leaving here, in brackets, while the camera is
  // gone at once.
  expect(seen()).toBe('记录 一条');
});
