// @vitest-environment jsdom
import { act, cleanup, configure, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { renderPages } from '../../navigation/renderPages';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { CustomerDetailScreen } from './CustomerDetailScreen';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

// A busy machine needs more than the usual second.
configure({ asyncUtilTimeout: 60_000 });
beforeAll(() => openTestShop());
afterEach(cleanup);

test('coupons of a customer who was left show at nobody else', async () => {
  const [anna, ben] = ['安娜', '本尼'].map(
    (userName) => ask('vx-mdm-saveCustomer', { userName }).val,
  );
  let answer: (count: number) => void = () => undefined;
  vi.spyOn(CustomerApiSvc, 'custValidCouponNum').mockImplementation((id) =>
    id === anna ? new Promise((resolve) => (answer = resolve)) : Promise.resolve(0),
  );
  const ref = await renderPages({ Home: null, CustomerDetailScreen } as never);
  act(() => ref.navigate('CustomerDetailScreen', { dwxxId: anna }));
  await screen.findByText('安娜');
  act(() => ref.navigate('CustomerDetailScreen', { dwxxId: ben }));
  await screen.findByText('本尼');
  await act(async () => answer(3));
  expect(screen.queryByText('剩余3张')).toBeNull();
});
