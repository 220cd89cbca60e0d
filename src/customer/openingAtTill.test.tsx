// @vitest-environment jsdom
import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { renderPages } from '../navigation/renderPages';
import { CustomerEditV2Screen } from './edit/CustomerEditV2Screen';
import { CustomerDetailScreen } from './page/CustomerDetailScreen';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  // vi.mock is moved above the imports, so the factory has to fetch ScrollView itself.
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(() => openTestShop());
afterEach(cleanup);

/**
 * The keys serve both as test cases and as route names.
 */
const pages = { CustomerEditV2Screen, CustomerDetailScreen };

test.each(Object.keys(pages))(
  'who adds a customer on a bill is led to the recharge: what she pays in is no opening balance (%s)',
  async (name) => {
    const ref = await renderPages({ Home: null, ...pages } as never);
    // The first visit, without a handler, proves that the field can appear at all. Otherwise its
    // absence below would prove nothing.
    act(() => ref.navigate(name));
    expect(await screen.findByText('期初余额')).toBeTruthy();
    act(() => ref.goBack());
    act(() => ref.navigate(name, { addCompletedHandler: () => undefined }));
    expect(await screen.findByText('保存后点“充值”收款')).toBeTruthy();
    // queryByText looks once without waiting, so this comes after findByText has waited for the
    // page to be drawn.
    expect(screen.queryByText('期初余额')).toBeNull();
  },
);
