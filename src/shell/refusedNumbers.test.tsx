// @vitest-environment jsdom
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { CustomerEditRow } from '../customer/edit/CustomerEditRow';
import { CustomerEditStore } from '../customer/edit/CustomerEditStore';
import { PartyPageMode } from '../customer/PartyPageMode';
import type { ConfigItem } from '../customer/page/ConfigItem';
import { CustomerPageConfig } from '../customer/page/CustomerPageConfig';
import { PartyRow } from '../customer/page/PartyRow';
import { SupplierPageConfig } from '../customer/page/SupplierPageConfig';
import { StaffEditScreen } from '../staff/edit/StaffEditScreen';
import { StaffStore } from '../staff/StaffStore';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

const ignore = () => undefined;
/**
 * With the measures given, the provider draws its children at once. Otherwise it would wait for
 * the platform to measure them, which jsdom doesn't do.
 */
const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

beforeAll(() => openTestShop());
afterEach(cleanup);

/**
 * navigate is left out where the form is only typed into, and is a mock where the test wants to
 * see the way taken.
 */
function staffForm(navigate?: () => void) {
  const staff = { id: 1, userName: '何叶', mobile: '13912345678' };
  const navigation = {
    // Adding a listener has to give a function that removes it, and ignore serves as that as well.
    addListener: () => ignore,
    isFocused: () => true,
    getState: ignore,
    navigate,
  };
  const route = {
    key: 'a',
    name: 'a',
    params: { mode: 'edit', item: staff, store: new StaffStore() },
  };
  return <StaffEditScreen navigation={navigation as never} route={route as never} />;
}

/**
 * Draws the one row for the mobile number instead of the whole form. Typing goes back into the
 * store as it would on the page, so the row shows what the store makes of it.
 */
function customerForm() {
  const store = new CustomerEditStore();
  const item = store.dataSource.find(({ key }) => key === 'mobile');
  // Fails here with a clear message if the key is gone, and tells TypeScript that item exists.
  if (!item) throw new Error('no row');
  return (
    <CustomerEditRow
      store={store}
      item={item}
      onChoose={ignore}
      onType={(...typed) => store.typeField(...typed)}
    />
  );
}

function partyForm(page: CustomerPageConfig | SupplierPageConfig) {
  // Found by its title, which customers and suppliers have in common, so one function serves both
  // pages.
  const item = page.items.find(({ title }) => title === 'phone') as ConfigItem;
  return <PartyRow page={page} item={item} onChoose={ignore} />;
}

// Each form is a function, so that its store is made inside the test, when the shop is open.
test.each<[string, () => ReactNode]>([
  ['staff', () => staffForm()],
  ['a customer', customerForm],
  ["a customer's page", () => partyForm(new CustomerPageConfig(PartyPageMode.add))],
  ["a supplier's page", () => partyForm(new SupplierPageConfig(PartyPageMode.add))],
])(
  'a number that %s cannot have stays in its field, and the form says what it expects',
  async (_who, form) => {
    const page = render(<SafeAreaProvider initialMetrics={metrics}>{form()}</SafeAreaProvider>);
    const field = page.getByLabelText(t('phone')) as HTMLInputElement;
    // Leaving the field belongs to the test, since the number is judged by then. The async act
    // also lets work that was started by it end before the field is read.
    await act(async () => {
      field.focus();
      fireEvent.change(field, { target: { value: '12' } });
      field.blur();
    });
    // 12 is too short for a phone number, yet it has to stay so that it can be corrected.
    expect(field.value).toBe('12');
    // getByText throws if the hint isn't there, so it needs no expect.
    page.getByText(t('inputLegalPhoneNum'));
  },
);

test('whoever lends a colleague to another shop is led from her form to where she may log in', async () => {
  const navigate = vi.fn();
  const open = () =>
    render(<SafeAreaProvider initialMetrics={metrics}>{staffForm(navigate)}</SafeAreaProvider>);
  // The link is absent until the shops are loaded, so the second half shows that it depends on
  // them.
  expect(open().queryByText(t('worksElsewhereToo'))).toBeNull();
  // The queries search the whole document, so the first form has to go before the second is drawn.
  cleanup();
  await stores.shopManageStore.loadAllShops();
  fireEvent.click(open().getByText(t('worksElsewhereToo')));
  expect(navigate).toHaveBeenCalledWith('AuthorizationManageScreen');
});
