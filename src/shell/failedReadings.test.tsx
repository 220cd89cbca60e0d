// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import type { ComponentType } from 'react';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { insert } from '../../server/core/records/record';
import { testControl } from '../../server/core/testControl';
import { localAdapter } from '../../server/testShop';
import { VerifyBillListScreen } from '../bill/paying/writeOff/VerifyBillListScreen';
import { SalesBillRefundInfoScreen } from '../bill/refund/SalesBillRefundInfoScreen';
import { ScanAndCheckGoodsScreen } from '../bill/scanCheck/ScanAndCheckGoodsScreen';
import { ask, openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { loadAgain } from '../core/loading/loadAgain';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { CustomerStatisticalScreen } from '../customer/statistics/CustomerStatisticalScreen';
import { renderPages } from '../navigation/renderPages';
import { NetClient } from '../net/NetClient';
import { PrintTemplateEditScreen } from '../print/settings/PrintTemplateEditScreen';
import { StaffAuthorizationScreen } from '../staff/login/StaffAuthorizationScreen';
import { StaffAuthStore } from '../staff/StaffAuthStore';

// The swipes ask for it as soon as they are imported.
vi.hoisted(() => {
  // Hoisted code runs before the imports are evaluated; a plain assignment at this place would
  // come too late for them.
  window.matchMedia = () => ({ matches: false, addEventListener: () => undefined }) as never;
});
// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});
// It ships its sources, which only the application's bundler reads.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
/**
 * Stays stubbed for the whole file, so a question that a page asks is recorded but never answered.
 */
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
let customer: number;
/** Has no money in the shop, which would pay what he leaves open. */
let debtor: number;
/**
 * Number of the sale of 100 that the debtor has not paid at all.
 */
let debt: number;

// The shop has to be open before anything is asked of it. The customer then stores 400 in cash,
// while the debtor gets a sale without any payment. The tests share both, so what one test sells
// is seen by those after it.
beforeAll(async () => {
  await openTestShop();
  stores.staffAuthStore = new StaffAuthStore();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  customer = ask('vx-mdm-saveCustomer', { userName: '储值客户' }).val;
  debtor = ask('vx-mdm-saveCustomer', { userName: '赊账客户' }).val;
  const main = { shopId: 11, compId: customer, rechargeMoney: 400 };
  const payways = [{ typeId: 1, accountId: cash(), money: 400, payFlag: 1, tallyType: 1 }];
  ask('vx-mdm-payForRechargeMoney', { main: { ...main, hashKey: 'purse' }, payways, fin: {} });
  debt = sell([], debtor);
});
// Answers flow again even if the last test ended while a method was still dropped. mockClear
// forgets the calls of the alert but keeps its stub.
beforeEach(() => {
  testControl.reset();
  alert.mockClear();
});
afterEach(cleanup);

/**
 * A function, because the accounts are there only once the shop is open. Without an account of
 * this name it gives undefined.
 */
const cash = () => stores.accountsStore.availableAccounts.find(({ name }) => name === '现金')?.id;

/**
 * Sells 2 pieces at 50, so 100 in all, and returns the number of the bill. The key is built from
 * the count of payments: "sold with 0" for the debt and "sold with 1" for the sale paid from
 * stored money. Another sale with an equal count would repeat a key.
 */
function sell(payways: object[], compId = customer): number {
  const [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 2, price: 50, realPrice: 50, money: 100 };
  const hashKey = `sold with ${payways.length}`;
  const main = { hashKey, shopId: 11, compId, totalMoney: 100 };
  return ask('vx-rofa-saveBill', { isPend: 0, details: [line], fin: { balance: 0 }, payways, main })
    .val;
}

/** Opens a page while a method gives no answers. */
async function openWithout(method: string, page: ComponentType<never>, params: object) {
  // Set before the page is drawn, so that its very first request already goes unanswered.
  testControl.set(method, { drop: 'before' });
  const pages = await renderPages({ Home: null, Page: page });
  act(() => pages.navigate('Page', params));
  return pages;
}

/**
 * Finding the text proves that the page admits the failure. The reset has to come before the
 * click, or the second request would be lost like the first.
 */
async function reload() {
  const again = await screen.findByText(t('reload'));
  testControl.reset();
  fireEvent.click(again);
}

test('part of a sale that stored money paid goes back there, and not out of the drawer', async () => {
  const id = sell([{ typeId: 16, money: 100, payFlag: 1, tallyType: 1 }]);
  const billItem = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  // One of the 2 pieces sold comes back.
  const refundNums = new Map([[billItem.details[0].id, 1]]);
  await openWithout(
    'vx-fin-acct-finAcctComp-getGiftMoneyPayMode',
    SalesBillRefundInfoScreen as never,
    { billItem, refundNums },
  );
  await reload();
  const purse = (await screen.findByLabelText(t('rechargePay'))) as HTMLInputElement;
  // Half of the sale is returned: 100 for 2 pieces makes 50 for one, and the field for stored
  // money has to propose it once the ways to pay are known.
  expect(purse.value).toBe('50');
});

test('who gets one more shop to log in to keeps those that he has', async () => {
  const { staffs } = ask('vx-mdm-loadAuthorizationList', {}).rows[0];
  await openWithout('vx-mdm-loadSpecialAuthStaff', StaffAuthorizationScreen as never, {
    isSpecialMode: 1,
    staff: staffs.at(-1),
  });
  await screen.findByText(t('reload'));
  // As long as it is unknown which shops somebody has, there is nothing to press that would save a
  // selection without them.
  expect(screen.queryByText(t('allowLogin'))).toBeNull();
  await reload();
  // The count has to begin with 1 to 9, so "0" selected after the reload would fail.
  await screen.findByText(new RegExp(`^${t('selected')} [1-9]`));
});

// Both ways lose the first reading of the open bills. One reloads and sees the chosen bill ticked,
// the other confirms straight from the failed page; both have to hand over the same result.
test.each(['reads the list again', 'never sees it'])(
  'earlier bills that were chosen are settled by who %s',
  async (how) => {
    const onSelected = vi.fn();
    const params = { compId: debtor, billIds: String(debt), onSelected };
    await openWithout('vx-rofa-salesbill-openBills', VerifyBillListScreen as never, params);
    if (how === 'never sees it') {
      await screen.findByText(t('reload'));
      // Only the answers come back here. The page is not told, so confirming has to cope with a
      // list that it never got.
      testControl.reset();
    } else {
      await reload();
      await screen.findAllByRole('checkbox', { checked: true });
    }
    fireEvent.click(screen.getByText(t('confirm')));
    // The chosen bill is the whole unpaid sale, hence -100. A balance of 0 would mean that the
    // choice was lost with the reading.
    await waitFor(() => expect(onSelected.mock.lastCall?.[0]).toMatchObject({ balance: -100 }));
  },
);

test('goods of which some were missing at the count are not taken in without a question', async () => {
  const { id: billId } = insert('transfer', { otherShopId: 11 }, SESSION);
  const billType = 'transfers';
  // One piece was counted under this barcode, while the bill below lists 2.
  insert('verifyGoods', { billId, billType, barcode: '690', scanNum: 1 }, SESSION);
  const propFn = vi.fn();
  const details = [{ barcode: '690', dresCode: 'W2001', vxCaption: { sizeId: 'M' }, num: 2 }];
  await openWithout('vx-dres-getVerifyGoods', ScanAndCheckGoodsScreen as never, {
    billInfo: { billId, billNo: 'T1', billType, details, propFn },
  });
  await screen.findByText(t('reload'));
  testControl.reset();
  // Pressed without reloading, so the page cannot yet know the count from its first reading.
  fireEvent.click(screen.getByText(t('receiveTransfer')));
  const question = t('countDiffers', { counted: 1, all: 2 });
  // The line names the goods, the size and the difference: 1 counted less 2 expected is -1.
  await waitFor(() => expect(alert.mock.lastCall?.[1]).toBe(`${question}\nW2001 M -1`));
  // Nobody answers the stubbed question, so the goods must not have been taken in.
  expect(propFn).not.toHaveBeenCalled();
});

test('a new printer has types to choose from as soon as there is a line', async () => {
  await openWithout('vx-printer-fetchPrinterTypes', PrintTemplateEditScreen as never, {
    connectTypeId: 2,
  });
  // The first request has to be lost before the reset. Otherwise it might still be answered, and
  // the choice below would prove nothing.
  await waitFor(() => expect(testControl.calls('vx-printer-fetchPrinterTypes')).toHaveLength(1));
  testControl.reset();
  // There is no reload in between: opening the choice has to fetch the types by itself.
  fireEvent.click(screen.getByText(t('selPrinterType')));
  await waitFor(() => expect(testControl.calls('vx-printer-fetchPrinterTypes')).toHaveLength(1));
});

test('a balance that could not be read is no 0, and comes with the next screen', async () => {
  await openWithout(
    'vx-acct-get-balanceAndScore',
    (() => <CustomerStatisticalScreen compId={customer} navigation={{} as never} />) as never,
    {},
  );
  await screen.findByText(`${t('balance')} ${t('notKnown')}`);
  testControl.reset();
  // Repeats what failed without a click on the page.
  await act(loadAgain);
  // The 400 stored at the start less the 100 that the first test's sale took. Run alone, this test
  // would not find 300.
  await screen.findByText(`${t('balance')} ¥300.00`);
});
