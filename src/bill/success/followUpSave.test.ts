// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { call } from '../../../server/call';
import { records, update } from '../../../server/core/records/record';
import { demoLogins } from '../../../server/demo/seed';
import { AppAlert } from '../../components/popup/AppAlert';
import { PopupHost } from '../../components/popup/PopupHost';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import type { LoginRecord } from '../../net/LoginRecord';
import { NetClient } from '../../net/NetClient';
import { startTestServer } from '../../net/testServer';
import { UserStore } from '../../net/UserStore';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import { PrintManager } from '../../print/PrintManager';
import { BillResult } from '../editor/BillResult';
import { ElectronicTicketModal } from './ElectronicTicketModal';
import { ElectronicTicketSvc } from './ElectronicTicketSvc';
import { followUpSave } from './followUpSave';
import { SmsGiveAwayNotifyView } from './SmsGiveAwayNotifyView';
import type { SuccessPage, SuccessParams } from './SuccessPage';
import { successStoreOf } from './successStoreOf';

// Its source is only for the bundler.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

/**
 * Passed to records and update, with which the tests reach the server's data without going through
 * the client.
 */
const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

/**
 * Nothing is really printed: the calls show whether paper came, and as what type of bill.
 */
const print = vi.spyOn(BillPrintSvc, 'printBill').mockResolvedValue(undefined);
const showTicket = vi
  .spyOn(ElectronicTicketModal, 'show')
  .mockReturnValue({ close: async () => {} });
/**
 * Automatic printing is on for whatever type is asked, so where no paper comes, followUpSave has
 * decided it and not the user's setting.
 */
const isAutomatic = vi.spyOn(PrintManager.prototype, 'autoPrint').mockResolvedValue(true);

// The server has to run before the login is called. The stores are made anew for each test, so the
// switch for electronic tickets must be set again too.
beforeEach(async () => {
  startTestServer();
  stores.commonStore = new CommonStore();
  stores.userStore = new UserStore();
  const [{ account: mobile, password }] = demoLogins;
  const { data } = call({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password });
  await stores.userStore.saveUser(data as LoginRecord);
  runInAction(() => {
    stores.commonStore.enableElectronTicket = true;
  });
});

// Clears the recorded calls but keeps the mocked results, which are set just once for the whole
// file.
afterEach(() => vi.clearAllMocks());

/** The page after the newest sale that a customer made. */
function pageOf({ isFocused = true, ...fields }: Partial<SuccessParams> & { isFocused?: boolean }) {
  const sale = records('sale', {}, boss).findLast(({ compId }) => compId);
  const [customerItem] = records('sc_user_cust', { id: sale?.compId }, boss);
  // The test's own data is assigned last and wins, even where it is undefined; that is how nobody
  // takes the customer away again.
  const data = Object.assign(new BillResult(), {
    val: sale?.id,
    customerID: sale?.compId,
    customerItem,
    ...fields.data,
  });
  // The merged data stands after the spread, or the test's partial data would replace it.
  const params: SuccessParams = { type: 'sale', ...fields, data };
  // Just what followUpSave needs on most paths. There is no navigate, so a test that leads to
  // another page has to add it.
  const page = {
    navigation: { isFocused: () => isFocused },
    route: { key: '1', name: 'BillSuccessScreen', params },
    store: successStoreOf(params.type, undefined, data),
  };
  return { page: page as unknown as SuccessPage, customerItem };
}

/**
 * The 0 rules out a ticket, and without a customerItem there is no mobile, so the market isn't
 * asked for an offer either.
 */
const nobody = { customerID: 0, customerItem: undefined } as BillResult;

// After the name come the changed fields, the type expected on paper ('' for none) and whether the
// ticket is shown.
test.each([
  ['a customer without a ticket account is shown one instead of paper', {}, '', true],
  ['who buys without a name gets paper', { data: nobody }, 'sale', false],
  ['an order prints as such', { data: nobody, isOrder: true }, 'order', false],
  [
    'an order to a supplier is printed as a purchase',
    { data: nobody, isOrder: true, type: 'purchase', subtype: 'purchaseoOrder' },
    'purchase',
    false,
  ],
  ['a stock check is never printed', { type: 'check' }, '', false],
  ['who has gone on sees nothing, and the paper comes', { isFocused: false }, 'sale', false],
] as const)('%s', async (_case, fields, printed, hasTicket) => {
  await followUpSave(pageOf(fields).page);
  // The whole list is compared, so a bill printed twice fails as well.
  expect(print.mock.calls.map(([job]) => job.billType)).toEqual(printed ? [printed] : []);
  expect(showTicket).toHaveBeenCalledTimes(hasTicket ? 1 : 0);
  if (printed) expect(isAutomatic).toHaveBeenCalledWith(printed);
});

test('a customer who has taken a ticket before gets paper as well, until his phone is forgotten', async () => {
  const { page, customerItem } = pageOf({});
  // The ticket's answer now carries this id, so showTicket returns false and the bill goes on to
  // paper.
  update('sc_user_cust', customerItem.id, { ebUserShopId: 'u1' }, boss);
  await followUpSave(page);
  expect(showTicket).not.toHaveBeenCalled();
  expect(print).toHaveBeenCalledOnce();

  const forget = (ebUserShopId: string) =>
    ElectronicTicketSvc.unbind({
      ebUserShopId,
      compId: customerItem.id,
      hashKey: ebUserShopId,
    });
  // The stored id is u1, so u0 is refused and the link stays. Once u1 is unbound, the same page
  // shows the ticket.
  await expect(forget('u0')).rejects.toThrow('绑定已变更');
  await forget('u1');
  await followUpSave(page);
  expect(showTicket).toHaveBeenCalledOnce();
});

test('where no phone can open the ticket its customer gets paper', async () => {
  // On a phone, localhost would mean the phone itself, so showTicket gives up on this code and
  // paper follows.
  const qrCode = 'http://localhost:4000/web/ticket?bill=7';
  vi.spyOn(ElectronicTicketSvc, 'load').mockResolvedValueOnce({
    code: 0,
    data: { qrCode },
  } as never);
  await followUpSave(pageOf({}).page);
  expect(showTicket).not.toHaveBeenCalled();
  expect(print).toHaveBeenCalledOnce();
});

test('a ticket that can’t be had doesn’t look like a sale that failed', async () => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  // The page is in focus, so the error is shown under the ticket's title and followUpSave ends
  // there, without printing.
  vi.spyOn(ElectronicTicketSvc, 'load').mockRejectedValueOnce(new Error('没有网络'));
  await followUpSave(pageOf({}).page);
  expect(alert).toHaveBeenCalledExactlyOnceWith('电子小票', '没有网络');
});

test('a reminder that closes by itself holds up no paper', async () => {
  // A flag of 1 would bring the gift; another one that isn't 0 brings the reminder.
  const answer = { data: { remindFlag: 2 } } as never;
  vi.spyOn(NetClient, 'postFullUrl').mockResolvedValueOnce(answer);
  // Not awaited yet: it can't settle before the pop-up is hidden, which happens two steps below.
  const followUp = followUpSave(pageOf({}).page);
  await vi.waitFor(() => expect(PopupHost.count().open).toBe(1));
  await PopupHost.hide();
  await followUp;
  expect(print).toHaveBeenCalledOnce();
});

test('a reminder that messages run out leads to buying some, and the paper comes all the same', async () => {
  const answer = { data: { remindFlag: 2 } } as never;
  vi.spyOn(NetClient, 'postFullUrl').mockResolvedValueOnce(answer);
  // Without a mocked result the real show still runs, so the pop-up opens and its props can be
  // read from the call.
  const show = vi.spyOn(SmsGiveAwayNotifyView, 'show');
  const { page } = pageOf({});
  const navigate = vi.fn();
  Object.assign(page.navigation, { navigate });
  const followUp = followUpSave(page);
  await vi.waitFor(() => expect(show).toHaveBeenCalled());
  show.mock.lastCall?.[0].onBuy();
  // onBuy hides the pop-up, which lets followUpSave go on, and navigates after that. The two may
  // end in either order, hence the waiting below.
  await followUp;
  await vi.waitFor(() => expect(navigate).toHaveBeenCalledWith('SmsRechargeScreen'));
  expect(print).toHaveBeenCalledOnce();
});
