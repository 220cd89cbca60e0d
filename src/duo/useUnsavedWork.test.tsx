// @vitest-environment jsdom
import {
  createNavigatorFactory,
  NavigationContainer,
  StackActions,
  StackRouter,
  type StackRouterOptions,
  useNavigationBuilder,
} from '@react-navigation/native';
import { act, cleanup, render, waitFor } from '@testing-library/react';
import { Fragment } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { stores } from '../core/stores';
import { createNavigationRef } from '../navigation/navigationRef';
import type { ScreenProps } from '../navigation/ScreenProps';
import { getCurrentDuoContextChangeBlocker } from './DuoContextDraft';
import { useUnsavedWork } from './useUnsavedWork';

// With this on, a close caused by another page is refused with a toast instead of being asked
// about.
vi.mock('./isDuoNavigatorCapableAtLaunch', () => ({ isDuoNavigatorCapableAtLaunch: true }));

const ref = createNavigationRef();
const unsaved = new Set<string>();
/**
 * Only records the alert; answer() presses its buttons later.
 */
const asked = vi.spyOn(AppAlert, 'alert').mockImplementation(() => {});
/**
 * Belongs to the Editor that rendered last, as each render overwrites it.
 */
let leave = () => {};

function Editor({ navigation, route }: ScreenProps) {
  leave = useUnsavedWork({ navigation, route, hasChanges: () => unsaved.has(route.name) });
  return null;
}

/**
 * Lets the bill go only when told that the user has already agreed to close what lay over it, and
 * records what it was told.
 */
const mayLeaveBill = vi.fn(async (isAgreed: boolean) => isAgreed);

function Bill({ navigation, route }: ScreenProps) {
  useUnsavedWork({ navigation, route, hasChanges: () => true, ask: mayLeaveBill });
  return null;
}

/**
 * Renders all routes of the stack, not just the one in front, so that covered pages stay mounted
 * and can still object to being closed.
 */
const Stack = createNavigatorFactory(function PlainStack(
  props: StackRouterOptions & { children: React.ReactNode },
) {
  const { state, descriptors, NavigationContent } = useNavigationBuilder(StackRouter, props);
  return (
    <NavigationContent>
      {state.routes.map(({ key }) => (
        <Fragment key={key}>{descriptors[key].render()}</Fragment>
      ))}
    </NavigationContent>
  );
})();
const names = () => ref.current?.getRootState()?.routes.map(({ name }) => name);
/**
 * Presses a button of the latest alert, whose third argument is the list of buttons: index 0
 * stays, index 1 leaves. The async act lets the promises behind the answer settle before the test
 * goes on.
 */
const answer = (yes: boolean) =>
  act(async () => asked.mock.lastCall?.[2]?.[yes ? 1 : 0].onPress?.());

afterEach(cleanup);

beforeEach(async () => {
  asked.mockClear();
  unsaved.clear();
  // Has to come before the editor mounts, because the page captures the session in an effect and
  // later compares with it.
  Object.assign(stores, { commonStore: { unitId: 1, shopId: 1 }, userStore: { user: null } });
  render(
    <NavigationContainer ref={ref as never}>
      <Stack.Navigator>
        <Stack.Screen name="Home">{() => null}</Stack.Screen>
        <Stack.Screen name="GoodsEditScreen" component={Editor} />
        <Stack.Screen name="UnitEditScreen" component={Editor} />
        <Stack.Screen name="SaleBillEditor" component={Bill} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await waitFor(() => expect(ref.current?.isReady()).toBe(true));
  act(() => ref.navigate('GoodsEditScreen'));
});

test('who leaves a save that nobody has answered isn’t told that it is lost', async () => {
  unsaved.add('GoodsEditScreen');
  // A page notes this only while it is focused, as GoodsEditScreen is here. The question then gets
  // the text for a save with an unclear result.
  EventBus.emit(EventTypes.SAVE_UNCLEAR, true);
  act(leave);
  expect(asked.mock.lastCall?.[1]).toContain('可能已经保存');
  await answer(true);
});

test('a page asks before it takes unsaved work along', async () => {
  unsaved.add('GoodsEditScreen');
  act(leave);
  await answer(false);
  expect(names()).toEqual(['Home', 'GoodsEditScreen']);
  act(leave);
  await answer(true);
  expect(names()).toEqual(['Home']);
  // One alert for each leave. The action repeated after the yes closes the page without a third
  // question.
  expect(asked).toHaveBeenCalledTimes(2);
});

test('a page that puts another one in its place asks before, too', async () => {
  unsaved.add('GoodsEditScreen');
  // Names the editor as the origin, which makes the replacement its own action. Without it the
  // action would count as coming from elsewhere and be refused with a toast, so there would be
  // nothing to answer.
  const source = ref.current?.getRootState()?.routes[1].key;
  const replace = () =>
    act(() => ref.dispatch({ ...StackActions.replace('UnitEditScreen'), source } as never));
  replace();
  await answer(false);
  expect(names()).toEqual(['Home', 'GoodsEditScreen']);
  replace();
  await answer(true);
  expect(names()).toEqual(['Home', 'UnitEditScreen']);
});

test('a save that closes the page meanwhile leaves nothing to answer, and the page beneath stays', async () => {
  act(() => ref.navigate('UnitEditScreen'));
  unsaved.add('UnitEditScreen');
  act(leave);
  expect(asked.mock.lastCall?.[3]).toMatchObject({ belongsTo: 'page' });
  // Plays a save that succeeds while the question is still open: the changes are gone, and the
  // page goes back by itself.
  unsaved.clear();
  act(() => ref.goBack());
  // The late yes finds the page's key no longer among the routes and dispatches nothing. Another
  // step back would have closed GoodsEditScreen.
  await answer(true);
  expect(names()).toEqual(['Home', 'GoodsEditScreen']);
});

test('pages that close together are asked one after the other', async () => {
  act(() => ref.navigate('UnitEditScreen'));
  unsaved.add('GoodsEditScreen').add('UnitEditScreen');
  act(() => ref.popToTop());
  await answer(true);
  // The first yes only repeats the action, which the other page then holds up with its own
  // question. All three routes stay until both have agreed.
  expect(names()).toHaveLength(3);
  await answer(true);
  expect(names()).toEqual(['Home']);
});

test('who lets go of a form over a bill to close both isn’t asked for the bill again', async () => {
  act(() => ref.navigate('SaleBillEditor'));
  // Nothing unsaved lies over the bill, so it is asked with false, refuses, and Home,
  // GoodsEditScreen and the bill remain.
  await act(async () => ref.popToTop());
  expect([names()?.length, mayLeaveBill.mock.lastCall]).toEqual([3, [false]]);

  act(() => ref.navigate('UnitEditScreen'));
  unsaved.add('UnitEditScreen');
  act(() => ref.popToTop());
  // The yes for the form marks the repeated action as agreed. The bill therefore gets true and
  // closes along with the form.
  await answer(true);
  expect([names(), mayLeaveBill.mock.lastCall]).toEqual([['Home'], [true]]);
});

test('what refuses to close because of something else comes into sight', () => {
  act(() => ref.navigate('UnitEditScreen'));
  unsaved.add('GoodsEditScreen');
  const toast = vi.spyOn(Toast, 'show').mockReturnValue();
  // Neither a back action nor sent by the editor, so GoodsEditScreen refuses without a question.
  // As UnitEditScreen covers it and has no changes of its own, that page is popped to show what
  // has to be finished.
  act(() => ref.dispatch({ type: 'NAVIGATE', payload: { name: 'Home', pop: true } }));
  expect(toast).toHaveBeenCalledExactlyOnceWith('请先完成或取消当前货品编辑');
  expect(names()).toEqual(['Home', 'GoodsEditScreen']);
});

test('a page that has just been saved closes at once', () => {
  unsaved.add('GoodsEditScreen');
  // Both happen in one act, with no render in between. hasChanges() is asked at the moment of
  // closing and already says no.
  act(() => {
    unsaved.clear();
    leave();
  });
  expect(names()).toEqual(['Home']);
});

test('unsaved work forbids a logout, but a session that has ended takes it along', () => {
  unsaved.add('GoodsEditScreen');
  expect(getCurrentDuoContextChangeBlocker()).toEqual({ reason: '请先完成或取消当前货品编辑' });
  // Ends the session that the page captured when it mounted. The set still names the page as
  // unsaved, yet it closes without a question.
  stores.commonStore.unitId = 0;
  act(() => ref.popToTop());
  expect(names()).toEqual(['Home']);
  expect(getCurrentDuoContextChangeBlocker()).toBeNull();
});
