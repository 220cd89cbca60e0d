import { CommonActions, StackRouter } from '@react-navigation/native';
import { beforeEach, expect, test, vi } from 'vitest';
import { type Stores, stores } from '../../core/stores';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { closeWithEditor } from './closeWithEditor';

const NAMES = ['home', 'goods', 'assistant', 'editor', 'other'];
const options = { routeNames: NAMES, routeParamList: {}, routeGetIdList: {} };

/** A stack as the application has it, with the assistant's page on top. */
function openStack() {
  const router = StackRouter({});
  const routes = ['home', 'goods', 'assistant'].map((name) => ({ name, key: name }));
  let state = router.getRehydratedState({ index: 2, routes, stale: true }, options);
  const dispatch = (action: Parameters<typeof router.getStateForAction>[1]) => {
    state = (router.getStateForAction(state, action, options) ?? state) as typeof state;
  };
  const open = (name: string) => dispatch(CommonActions.navigate(name));
  const props = { navigation: { getState: () => state, dispatch }, route: routes[2] };
  return {
    open,
    back: () => dispatch(CommonActions.goBack()),
    names: () => state.routes.map(({ name }) => name),
    props: props as unknown as ScreenProps,
  };
}

beforeEach(() => {
  stores.commonStore = { unitId: 1, shopId: 11 } as Stores['commonStore'];
  stores.userStore = { user: { userId: 101 } } as Stores['userStore'];
});

test('editor and the page that opened it close together', () => {
  const { open, back, names, props } = openStack();
  const onComplete = vi.fn();
  const complete = closeWithEditor(props, onComplete);
  open('editor');
  complete();
  back();
  expect(onComplete).toHaveBeenCalledOnce();
  expect(names()).toEqual(['home', 'goods']);
});

test.each<[string, (stack: ReturnType<typeof openStack>) => void]>([
  ['another page was opened', ({ open }) => open('other')],
  ['the editor is gone', ({ back }) => back()],
  [
    'another shop was chosen',
    () => {
      stores.commonStore = { unitId: 1, shopId: 12 } as Stores['commonStore'];
    },
  ],
])('nothing happens when %s', (_name, change) => {
  const stack = openStack();
  const onComplete = vi.fn();
  const complete = closeWithEditor(stack.props, onComplete);
  stack.open('editor');
  change(stack);
  const before = stack.names();
  complete();
  expect(onComplete).not.toHaveBeenCalled();
  expect(stack.names()).toEqual(before);
});
