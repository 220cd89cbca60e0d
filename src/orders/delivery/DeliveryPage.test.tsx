// @vitest-environment jsdom
import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { BillType } from '../../bill/BillType';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { OperationSounds } from '../../devices/OperationSounds';
import { SmartScannerSvc } from '../../devices/SmartScannerSvc';
import { createNavigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { OrderDeliveryStore } from '../OrderDeliveryStore';
import { DeliveryPage } from './DeliveryPage';

/**
 * Filled once in beforeAll and shared by the tests; each test opens its own store on the same
 * order.
 */
let shirt: GoodsItem;
let orderId: number;
/**
 * Both spies live as long as the file and are not reset between tests, so toHaveBeenCalledOnce
 * below counts failure sounds from any test that ran earlier.
 */
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
const sound = vi.spyOn(OperationSounds, 'playFailureSound').mockResolvedValue();

beforeAll(async () => {
  await openTestShop();
  // The first test expects a total of 1 after one scan, so the count must not be filled in
  // beforehand.
  await setParameters({ auto_fill_sales_deliver: '0' });
  const all = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 100, getBarcode: true });
  // The goods must have a barcode, since the tests count them by dispatching it as a scan.
  shirt = all.find(({ barcode }) => barcode) as GoodsItem;
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
  // Five pieces at 10 make 50, the same sum as totalMoney below. Five also leaves room for the two
  // pieces scanned later.
  const line = { tenantSpuId, colorId, sizeId, num: 5, price: 10, realPrice: 10, money: 50 };
  const compId = ask('vx-mdm-saveCustomer', { userName: 'Ann', mobile: '13700001234' }).val;
  const main = { hashKey: 'ordered', compId, totalMoney: 50 };
  const form = { isPend: 0, main, details: [line], payways: [], fin: { balance: 0 } };
  orderId = ask('vx-rofa-saveSaleOrder', form).val;
});

// Unmounts the page after each test, so that no earlier page stays in the document for the next
// one.
afterEach(cleanup);

const WORDS = {
  title: 'deliverOrder',
  open: 'notDeliveryNumber',
  now: 'currentDeliverNum',
  nothing: 'noGoodsToDeliver',
  confirm: 'confirmDelivery',
  nothingCounted: 'enterDeliverNum',
} as const;

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

const Stack = createStackNavigator();
/**
 * The navigator renders the page itself, so the store and the save function reach it through this
 * holder. Page stays one constant component; an inline one would be new on each render and remount
 * the screen.
 */
const props = { current: {} as Pick<ComponentProps<typeof DeliveryPage>, 'store' | 'saveUnpaid'> };

const Page = (page: object) => (
  <DeliveryPage {...(page as ScreenProps)} {...props.current} words={WORDS} type={BillType.ORDER} />
);

/**
 * The holder is filled before rendering, because Page reads it while drawing. Home comes first in
 * the stack, so that goBack has a screen to return to.
 */
function openPage(store: OrderDeliveryStore, saveUnpaid?: () => Promise<unknown>) {
  const ref = createNavigationRef();
  props.current = { store, saveUnpaid };
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <NavigationContainer ref={ref as never}>
        <Stack.Navigator screenOptions={{ headerShown: false, animation: 'none' }}>
          <Stack.Screen name="Home">{() => null}</Stack.Screen>
          <Stack.Screen name="Delivery" component={Page} />
        </Stack.Navigator>
      </NavigationContainer>
    </SafeAreaProvider>,
  );
  act(() => ref.navigate('Delivery'));
  return ref;
}

test('a piece that is scanned while the others are saved is refused, not lost', async () => {
  const store = new OrderDeliveryStore(orderId);
  // Does nothing until save is called; then it becomes the resolver that lets the test decide when
  // saving ends.
  let end = () => {};
  const save = vi.fn(
    () =>
      new Promise<void>((resolve) => {
        end = resolve;
      }),
  );
  openPage(store, save);
  // Scanning waits for the order to be loaded, so that the first piece has a line to count on.
  await waitFor(() => expect(store.delivery.order).toBeTruthy());
  const scan = () => act(async () => SmartScannerSvc.dispatch(String(shirt.barcode)));
  await scan();
  await waitFor(() => expect(store.totalNum).toBe(1));
  fireEvent.click(screen.getByText(t('confirmDelivery')));
  await waitFor(() => expect(save).toHaveBeenCalled());
  // The save promise is still pending here, so this scan falls into the time of saving.
  await scan();
  await waitFor(() => expect(alert).toHaveBeenCalledWith(t('scanAfterSave')));
  expect(sound).toHaveBeenCalledOnce();
  // The refused piece left the count as it was, at 1.
  expect(store.totalNum).toBe(1);
  await act(async () => end());
  // Once saving has ended, scans count again. The mocked save leaves the count alone, so the total
  // goes from 1 to 2.
  await scan();
  await waitFor(() => expect(store.totalNum).toBe(2));
});

test('who leaves before the order is there finds what he had counted the next time', async () => {
  const store = new OrderDeliveryStore(orderId);
  const drop = vi.spyOn(store, 'dropDraft');
  let answer = () => {};
  // The order stays pending until answer is called, which lets the user leave before it arrives.
  vi.spyOn(store, 'openOrder').mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const ref = openPage(store);
  await act(async () => ref.goBack());
  // The order arrives after the page has gone; this late answer must not lead to the draft being
  // dropped either.
  await act(async () => answer());
  expect(ref.current?.getCurrentRoute()?.name).toBe('Home');
  expect(drop).not.toHaveBeenCalled();
});
