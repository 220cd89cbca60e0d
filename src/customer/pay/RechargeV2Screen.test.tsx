// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { GoodsSvc } from '../../db/GoodsSvc';
import { navigationRef } from '../../navigation/navigationRef';
import { renderPages } from '../../navigation/renderPages';
import { OrderDepositScreen } from '../../orders/OrderDepositScreen';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import { PrintManager } from '../../print/PrintManager';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { jumpToRecharge } from '../jumpToRecharge';
import { RechargeActApi } from '../rechargeRule/RechargeActApi';
import { RechargeType, RoundType } from '../rechargeRule/RechargeType';
import { CollectionSuccessV2Screen } from './CollectionSuccessV2Screen';
import { CollectionV2Screen } from './CollectionV2Screen';
import { FixedRechargeSelectionScreen } from './FixedRechargeSelectionScreen';
import { RechargeSuccessV2Screen } from './RechargeSuccessV2Screen';
import { RechargeV2Screen } from './RechargeV2Screen';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  // The import stands inside because vi.mock is lifted above the imports of the file. A plain
  // ScrollView takes the place of both views, so the fields and buttons within them are still
  // drawn.
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

// The shop is opened once for the whole file, so customers, rules and parameters saved by one test
// are still there for the next. Some tests build on that, and their order matters.
beforeAll(() => openTestShop());
// Takes the drawn pages away, so that a query doesn't find the buttons of an earlier test. Spies
// aren't undone by this.
afterEach(cleanup);

/** The button once the page has read what it needs: until then it takes no press. */
async function readyButton(name: RegExp) {
  // Waits for a button whose name fits, so an amount in the pattern also waits until the page has
  // worked it out.
  const button = await screen.findByRole('button', { name });
  // A button without the attribute counts as ready too, since null isn't 'true'.
  await waitFor(() => expect(button.getAttribute('aria-disabled')).not.toBe('true'));
  // It listens only after it was drawn anew.
  await act(async () => undefined);
  return button;
}

/** A press with the mouse, which takes the focus from the field that is being typed in. */
async function press(name: RegExp) {
  // The button is fetched before the field loses its focus, so the pattern has to fit what it says
  // before the entry is finished.
  const button = await readyButton(name);
  fireEvent.mouseDown(button, { buttons: 1 });
  // Fired events don't move the focus as a real mouse does. The blur has to come between mouse
  // down and click, because that is where a browser ends the entry: the field hands in its text
  // before the press counts.
  await act(async () => (document.activeElement as HTMLElement).blur());
  fireEvent.mouseUp(button);
  fireEvent.click(button);
}

/**
 * Leaves the focus in the field, as somebody does who is still typing. The entry ends when the
 * next field takes the focus or press() takes it away.
 */
async function type(name: string, text: string) {
  const field = await screen.findByRole('textbox', { name });
  act(() => field.focus());
  fireEvent.change(field, { target: { value: text } });
}

// Both rows end in the same gift for the tier of 500: a fixed 50, or 10 percent of 500, which is
// 50 as well.
test.each([
  ['an amount', RechargeType.Fixed, '50'],
  ['a percentage', RechargeType.Scale, '10'],
])(
  'where only tiers can be paid, a recharge begins with one and brings its gift, also as %s',
  async (_as, execType, value) => {
    await setParameters({ recharge_rule_fixed_money: '1' });
    // The hashKey holds the execType, so that the two rows save their rules under different keys.
    ask('vx-act-recharge-addAndStopOther', {
      execVal: { execType, execOther: [{ num: '500', value, score: '100' }] },
      roundMode: RoundType.ROUND_HALF_UP,
      hashKey: `tiers ${execType}`,
    });
    const { val: custId } = ask('vx-mdm-saveCustomer', { userName: '按档充值' });
    const completeHandler = vi.fn();
    const ref = await renderPages({
      CustomerDetailsV2Screen: null,
      RechargeV2Screen,
      FixedRechargeSelectionScreen,
      RechageSuccessV2Screen: null,
    });
    // No tier is given, so the form has to send the user to the choice before anything can be
    // paid.
    ref.navigate('RechargeV2Screen', { custId, completeHandler });
    fireEvent.click(await screen.findByText('500元'));
    // The button names money and gift together: 500 + 50 = 550.
    fireEvent.click(await readyButton(/^确认充值 ¥550/));
    await waitFor(() => expect(completeHandler).toHaveBeenCalledOnce());
    // The whole stack is compared: neither the form nor the choice of tiers may stay behind, or
    // going back would lead into a recharge that is already booked.
    await waitFor(() =>
      expect(ref.current?.getRootState()?.routes.map(({ name }) => name)).toEqual([
        'CustomerDetailsV2Screen',
        'RechageSuccessV2Screen',
      ]),
    );
    // Paid and given money are kept apart in the account, though the button showed their sum.
    const figures = ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: custId });
    expect(figures).toMatchObject({ balance: 500, giftBalance: 50, score: 100 });
  },
);

test('tiers that can’t be read aren’t none, and come with the next try', async () => {
  vi.spyOn(AppAlert, 'alert').mockReturnValue();
  // Fails for the first call alone. The next one reaches the real function again, which is what
  // the reload button needs.
  vi.spyOn(RechargeActApi, 'getRechargeList').mockRejectedValueOnce(new Error('没有网络'));
  await renderPages({ FixedRechargeSelectionScreen });
  await screen.findByText('没有网络');
  fireEvent.click(screen.getByRole('button', { name: '重新加载' }));
  // This test saves no rule; the tier comes from the one that the test before left in the shop.
  await screen.findByText('500元');
});

/**
 * Taken before a test puts a spy in its place. If the spy fetched the function from CustomerApiSvc
 * when called, it would find and call itself.
 */
const { applyForRechargeMoney: askForGift } = CustomerApiSvc;

// In the first row the user's own 20 stands over whatever the rule proposes, so the late answer
// changes nothing and 100 and 20 are booked. In the second the button still says 500 when it is
// pressed, and the gift of 50 arrives afterwards: the user has to see 550 and press again.
test.each([
  ['what is typed is booked by one press', { 现金: '100', 赠送金: '20' }, true, [100, 20]],
  ['a gift that comes after the press is shown first', { 现金: '500' }, false, [500, 50]],
])('%s', async (_reason, amounts, isBookedAtOnce, [balance, giftBalance]) => {
  await setParameters({ recharge_rule_fixed_money: '0' });
  const { val: custId } = ask('vx-mdm-saveCustomer', { userName: `充值${balance}` });
  const say = vi.spyOn(Toast, 'show').mockReturnValue();
  let answer: () => void = () => undefined;
  // Holds back the answers about the gift until answer() is called. Afterwards the promise stays
  // fulfilled, and later questions pass at once.
  const pressed = new Promise<void>((resolve) => {
    answer = resolve;
  });
  vi.spyOn(CustomerApiSvc, 'applyForRechargeMoney').mockImplementation(async (form) => {
    await pressed;
    return askForGift(form);
  });
  const completeHandler = vi.fn();
  const ref = await renderPages({
    CustomerDetailsV2Screen: null,
    RechargeV2Screen,
    RechageSuccessV2Screen: null,
  });
  act(() => ref.navigate('RechargeV2Screen', { custId, completeHandler }));
  for (const [name, text] of Object.entries(amounts)) await type(name, text);
  // The pattern refuses an amount that begins with 0, so the press waits until the typed money has
  // reached the button.
  await press(/^确认充值 ¥(?!0)/);
  // Released after the press, so that the gift arrives while the submission is already waiting for
  // it.
  answer();
  if (!isBookedAtOnce) {
    await waitFor(() => expect(say.mock.lastCall?.[0]).toContain('付款金额有变化'));
    expect(completeHandler).not.toHaveBeenCalled();
    // From here on the clock stands at one value two seconds ahead, so by it the second press
    // comes well after the first.
    vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 2000);
    await press(/^确认充值 ¥550/);
  }
  await waitFor(() => expect(completeHandler).toHaveBeenCalledOnce());
  const figures = ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: custId });
  expect(figures).toMatchObject({ balance, giftBalance });
});

// With no amount entered yet, tapping a name puts the cursor into its field. With 500 under one
// account, tapping another moves the 500 there, and the focus stays out of the field, as there is
// nothing left to type.
test('a tap on an account’s name brings the amount there, and where there is none one can type it', async () => {
  await setParameters({ recharge_rule_fixed_money: '0' });
  const { val: custId } = ask('vx-mdm-saveCustomer', { userName: '点账户名' });
  const ref = await renderPages({ CustomerDetailsV2Screen: null, RechargeV2Screen });
  act(() => ref.navigate('RechargeV2Screen', { custId }));
  const wechat = await screen.findByRole('textbox', { name: '微信' });
  fireEvent.click(screen.getByRole('button', { name: '微信' }));
  await waitFor(() => expect(document.activeElement).toBe(wechat));
  fireEvent.change(wechat, { target: { value: '500' } });
  // Ends the entry, so that the 500 is handed in before the other account is tapped.
  act(() => wechat.blur());
  fireEvent.click(screen.getByRole('button', { name: /^现金/ }));
  const cash = screen.getByRole<HTMLInputElement>('textbox', { name: '现金' });
  await waitFor(() => expect(cash.value).toBe('500'));
  expect(document.activeElement).not.toBe(cash);
});

test('after a recharge in the middle of a bill the way leads back to it, not to another recharge', async () => {
  await setParameters({ recharge_rule_fixed_money: '0' });
  const { val: custId } = ask('vx-mdm-saveCustomer', { userName: '开单充值' });
  const ref = await renderPages({
    SaleBillEditor: null,
    RechargeV2Screen,
    RechageSuccessV2Screen: RechargeSuccessV2Screen,
  });
  // jumpToRecharge navigates through the app's own navigationRef, which isn't tied to the pages
  // drawn here. The spy passes its calls to the test's navigator.
  vi.spyOn(navigationRef, 'push').mockImplementation((...page) => ref.navigate(...page));
  act(() => jumpToRecharge(custId, () => undefined));
  await type('现金', '100');
  await press(/^确认充值 ¥(?!0)/);
  const back = await screen.findByRole('button', { name: '返回开单' });
  // The success page draws either the way back to the bill or the pair of buttons for ending and
  // starting anew, so the second must be missing here.
  expect(screen.queryByRole('button', { name: '再开一单' })).toBeNull();
  fireEvent.click(back);
  // One step back is enough to reach the bill, because the saved form has left the stack.
  await waitFor(() => expect(ref.getCurrentRouteName()).toBe('SaleBillEditor'));
});

test('a press that ends a refused entry books nothing, and Enter books what the page says then', async () => {
  await setParameters({ recharge_rule_fixed_money: '0' });
  const { val: custId } = ask('vx-mdm-saveCustomer', { userName: '回车充值' });
  const say = vi.spyOn(Toast, 'show').mockReturnValue();
  const completeHandler = vi.fn();
  const ref = await renderPages({
    CustomerDetailsV2Screen: null,
    RechargeV2Screen,
    RechageSuccessV2Screen: null,
  });
  act(() => ref.navigate('RechargeV2Screen', { custId, completeHandler }));
  await type('现金', '100');
  // A lone minus sign is no number, but it is refused only when the field is left, which here
  // happens through the press itself.
  await type('微信', '-');
  // The button still says 100 from the cash field. Though that amount is valid, this press must
  // not book it, as the other entry was just refused.
  await press(/^确认充值 ¥100/);
  await waitFor(() => expect(say).toHaveBeenCalledWith('请输入数字'));
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 2000);
  const button = await readyButton(/^确认充值 ¥100/);
  // Checked after the button is ready again, so that a wrongly started booking has had time to
  // show itself.
  expect(completeHandler).not.toHaveBeenCalled();
  // Browsers make a click of it.
  fireEvent.keyDown(button, { key: 'Enter' });
  // jsdom makes no click out of a key press, so it is fired by hand between key down and key up.
  fireEvent.click(button);
  fireEvent.keyUp(button, { key: 'Enter' });
  await waitFor(() => expect(completeHandler).toHaveBeenCalledOnce());
  // Gives the tests that follow a running clock and the real toast again.
  vi.restoreAllMocks();
});

// The first two rows prove that the page hands on its own billType, the third that nothing is
// printed when the setting is off.
test.each([
  ['recharge', RechargeSuccessV2Screen, true],
  ['receipt', CollectionSuccessV2Screen, true],
  ['recharge', RechargeSuccessV2Screen, false],
])('a saved %s comes on paper by itself where the user has it so', async (billType, Page, isOn) => {
  // Replaced on the prototype, so that it holds for whichever instance the page asks.
  const isAutomatic = vi.spyOn(PrintManager.prototype, 'autoPrint').mockResolvedValue(isOn);
  const print = vi.spyOn(BillPrintSvc, 'printBill').mockReturnValue(undefined as never);
  const ref = await renderPages({ Home: null, Page });
  ref.navigate('Page', { data: { val: 7, billNo: 'CZ7', totalMoney: 100 } });
  await screen.findByText('CZ7');
  await waitFor(() => expect(isAutomatic).toHaveBeenCalledOnce());
  // Lets the page act on the answer before the calls are counted. Without this the row with
  // printing off could pass merely because nothing had been printed yet.
  await act(async () => undefined);
  // Compares the full list of calls, so a second print would fail as well. The id is the val of
  // the shown bill, 7.
  expect(print.mock.calls).toEqual(isOn ? [[{ printType: 'bill', billType, id: 7 }]] : []);
  vi.restoreAllMocks();
});

test('another tier is taken up with all that was typed, and the next recharge asks whose money it is', async () => {
  await setParameters({ recharge_rule_fixed_money: '1' });
  ask('vx-act-recharge-addAndStopOther', {
    execVal: {
      execType: RechargeType.Fixed,
      execOther: [
        { num: '500', value: '50' },
        { num: '1000', value: '120' },
      ],
    },
    roundMode: RoundType.ROUND_HALF_UP,
    hashKey: 'two tiers',
  });
  const { val: custId } = ask('vx-mdm-saveCustomer', { userName: '换档充值' });
  // keepsBeneath leaves the form in place under the choice of tiers; the remark can only survive
  // if the form isn't built anew.
  const ref = await renderPages(
    {
      CustomerDetailsV2Screen: null,
      RechargeV2Screen,
      FixedRechargeSelectionScreen,
      RechageSuccessV2Screen: RechargeSuccessV2Screen,
    },
    { keepsBeneath: true },
  );
  act(() => ref.navigate('RechargeV2Screen', { custId }));
  fireEvent.click(await screen.findByText('500元'));
  await screen.findByRole('button', { name: /^确认充值 ¥550/ });
  const remark = screen.getByPlaceholderText(/备注/);
  fireEvent.change(remark, { target: { value: '老板娘的朋友' } });
  // This time the text is the tier's row within the form. Pressing it opens the choice with the
  // form waiting beneath, so the new tier comes back through onChoose.
  fireEvent.click(screen.getByText('500元'));
  fireEvent.click(await screen.findByText('1000元'));
  // 1000 + 120 = 1120, with or without a comma. The gift of the former tier must be gone, not
  // added.
  const confirm = await readyButton(/^确认充值 ¥1,?120/);
  expect((remark as HTMLInputElement).value).toBe('老板娘的朋友');
  fireEvent.click(confirm);
  // The next form gets nothing but the completeHandler, hence no customer, whose name may not
  // appear further down.
  fireEvent.click(await screen.findByText('再开一单'));
  fireEvent.click(await screen.findByText('500元'));
  await screen.findByRole('button', { name: /^确认充值/ });
  expect(screen.queryByText('换档充值')).toBeNull();
});

test.each([
  ['完成', 'Home'],
  ['再开一单', 'CollectionV2Screen'],
])('after a part of a debt “%s” collects no more from its customer', async (next, page) => {
  // The name holds the label of the button, so that the two rows don't share a customer and his
  // debt.
  const userName = `还欠款${next}`;
  // A negative balance is a debt: of 59.90, a payment of 30 leaves the 29.90 that the success page
  // has to show.
  const { val: custId } = ask('vx-mdm-saveCustomer', { userName, balance: -59.9 });
  const ref = await renderPages({ Home: null, CollectionV2Screen, CollectionSuccessV2Screen });
  act(() => ref.navigate('CollectionV2Screen', { custId }));
  await type('现金', '30');
  await press(/^确认收款 ¥30/);
  await screen.findByText('¥29.90');
  fireEvent.click(screen.getByText(next));
  await waitFor(() => expect(ref.getCurrentRouteName()).toBe(page));
  // Gives the page time to load what it would load, as the checks below look for things that must
  // not appear.
  await act(async () => undefined);
  expect(screen.queryByText(userName)).toBeNull();
  // The rest of the debt must not be waiting in a field either, where one press would collect it.
  expect(screen.queryByDisplayValue('29.9')).toBeNull();
});

test('who pays for an order reads there what is left, and can have it on paper', async () => {
  const { val: compId } = ask('vx-mdm-saveCustomer', { userName: '订礼服的' });
  // The order needs goods that exist in the test shop, so the first one found there is taken.
  const [{ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId }] =
    await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  // Saved without payways, so the whole 900 is still open and the collection page can offer the
  // order with that amount.
  const { val: orderId } = ask('vx-rofa-saveSaleOrder', {
    main: { hashKey: 'gown', compId, totalMoney: 900 },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: 900, realPrice: 900, money: 900 }],
    payways: [],
  });
  const pages = { Start: null, CollectionV2Screen, OrderDepositScreen, OrderDetailsScreen: null };
  const ref = await renderPages(pages);
  ref.navigate('CollectionV2Screen', { custId: compId });
  fireEvent.click(await screen.findByText(/还差¥900.00/));
  await type('现金', '200');
  await press(/^收定金 ¥200/);
  // A deposit ends at the order's own page instead of the success page, and the key has to be that
  // of the order just paid for.
  await waitFor(() => expect(ref.getCurrentRouteName()).toBe('OrderDetailsScreen'));
  expect(ref.getCurrentRouteParams()).toEqual({ key: orderId });
});
