// @vitest-environment jsdom
import { Dimensions } from 'react-native';
import { afterEach, expect, test, vi } from 'vitest';
import { testStack } from '../navigation/testStack';
import { registerUnsavedPage } from './DuoContextDraft';
import { resetDuoSceneForNewBill } from './resetDuoSceneForNewBill';

vi.mock('./isDuoNavigatorCapableAtLaunch', () => ({ isDuoNavigatorCapableAtLaunch: true }));
// 1280 is above the 840 from which duoDisplayOf allows two pages, so the goods page counts as
// standing beside the bill and is kept.
vi.spyOn(Dimensions, 'get').mockReturnValue({ width: 1280, height: 800 } as never);

const BILL = ['IndexTabScreen', 'SaleBillEditor', 'GoodsAddScreenV2'];
const BESIDE = ['CustomerDetailScreen', 'GoodsEditScreen'];
const PAID = 'SaleBillSuccessScreen';

let end = () => {};
// Unregisters the page of the case before, so that it doesn't count as unsaved in a later one.
afterEach(() => end());

test.each([
  ['what was looked at for the last bill closes', '', BILL],
  ['what is half typed stays', 'GoodsEditScreen', [...BILL, 'GoodsEditScreen']],
])('beside the next bill %s', (_what, typed, expected) => {
  const stack = testStack([...BILL, ...BESIDE, PAID]);
  for (const name of [...BILL.slice(1), ...BESIDE, PAID]) stack.navigate(name);
  const { routes } = stack.getState();
  const route = routes.find(({ name }) => name === typed);
  if (route) end = registerUnsavedPage({ route, hasChanges: () => true });
  // Index 1 is SaleBillEditor, as the stack begins with IndexTabScreen. The reset finds the editor
  // by this key and keeps it.
  const params = { duoBillEditorRouteKey: routes[1].key };
  resetDuoSceneForNewBill({ navigation: stack, route: { params } } as never);
  expect(stack.names()).toEqual(expected);
});
