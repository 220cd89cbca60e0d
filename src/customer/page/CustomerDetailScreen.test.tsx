// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { notifyDuoContextDraftChange, registerUnsavedPage } from '../../duo/DuoContextDraft';
import { renderPages } from '../../navigation/renderPages';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { CustomerDetailScreen } from './CustomerDetailScreen';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  // Both names become a plain ScrollView, so the form still renders its rows and only the
  // following of the keyboard drops out.
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(() => openTestShop());
afterEach(cleanup);

test('coupons of a customer who was left show at nobody else', async () => {
  const [anna, ben] = ['安娜', '本尼'].map(
    (userName) => ask('vx-mdm-saveCustomer', { userName }).val,
  );
  // Takes the resolve of the promise below, so the test itself decides when the count for 安娜
  // arrives.
  let answer: (count: number) => void = () => undefined;
  vi.spyOn(CustomerApiSvc, 'custValidCouponNum').mockImplementation((id) =>
    id === anna ? new Promise((resolve) => (answer = resolve)) : Promise.resolve(0),
  );
  const ref = await renderPages({ Home: null, CustomerDetailScreen } as never);
  act(() => ref.navigate('CustomerDetailScreen', { dwxxId: anna }));
  await screen.findByText('安娜');
  act(() => ref.navigate('CustomerDetailScreen', { dwxxId: ben }));
  await screen.findByText('本尼');
  // The late count comes while 本尼 is shown. Had his page taken it over, the text looked for next
  // would be there.
  await act(async () => answer(3));
  expect(screen.queryByText('剩余3张')).toBeNull();
});

test('debts are settled once the open sale is finished, and until then the page says so', async () => {
  const { val: dwxxId } = ask('vx-mdm-saveCustomer', { userName: '卡拉' });
  const ref = await renderPages({
    Home: null,
    SaleBillEditor: null,
    CustomerDetailScreen,
    VerifyBillListScreen: null,
  } as never);
  act(() => ref.navigate('SaleBillEditor'));
  const route = ref.current?.getCurrentRoute() as { key: string; name: string };
  // hasChanges reads this variable anew at each call, so setting it to false ends the open sale
  // while its page stays registered.
  let isOpen = true;
  const end = registerUnsavedPage({ route, hasChanges: () => isOpen });
  act(() => ref.navigate('CustomerDetailScreen', { dwxxId }));
  const button = await screen.findByRole('button', { name: '核销欠款' });
  const hint = '请先完成或取消当前开单，再进行核销';
  expect(screen.getByText(hint)).toBeTruthy();
  // The click must leave the route as it is, since the sale still has changes.
  fireEvent.click(button);
  expect(ref.getCurrentRouteName()).toBe('CustomerDetailScreen');

  isOpen = false;
  // A plain variable tells nobody that it changed. Without this call the page would have no cause
  // to ask hasChanges again, and the hint would stay.
  act(notifyDuoContextDraftChange);
  expect(screen.queryByText(hint)).toBeNull();
  fireEvent.click(button);
  await waitFor(() => expect(ref.getCurrentRouteName()).toBe('VerifyBillListScreen'));
  // The settling page has to be opened for this very customer, not just opened.
  expect(ref.getCurrentRouteParams()).toMatchObject({ compId: dwxxId });
  end();
});
