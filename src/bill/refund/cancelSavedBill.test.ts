import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { post, total } from '../../../server/core/records/ledger';
import { dateText } from '../../../server/core/records/record';
import { payByScan } from '../../../server/demo/payByScan';
import { demoSecurityCode } from '../../../server/demo/seedUnit';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { EventBus } from '../../core/events/EventBus';
import { EventConst } from '../../core/events/EventConst';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { CustomerQuery } from '../../db/CustomerQuery';
import { BillType } from '../BillType';
import { SaleBillDetailsStore } from '../details/SaleBillDetailsStore';
import { BillHistoryStore } from '../history/BillHistoryStore';
import { ask, openTestShop, openTestShopAs } from '../testShop';
import { type CancellableBill, cancelSavedBill } from './cancelSavedBill';
import { mayCancelBill } from './mayCancelBill';
import { OrderQRCodePayDialog } from './OrderQRCodePayDialog';
import { SecurityCodePrompt } from './SecurityCodePrompt';

vi.mock('../../components/popup/asyncConfirmAlert', () => ({ asyncConfirmAlert: vi.fn() }));
vi.mock('../../components/popup/showError', () => ({ showError: vi.fn() }));
vi.mock('./BillCancellationModal', () => ({ BillCancellationModal: { show: vi.fn() } }));
vi.mock('./OrderQRCodePayDialog', () => ({
  OrderQRCodePayDialog: { show: vi.fn(), dismiss: vi.fn() },
}));
vi.mock('./SecurityCodePrompt', () => ({ SecurityCodePrompt: { show: vi.fn() } }));

let history: BillHistoryStore;
let number = 0;

beforeAll(async () => {
  await openTestShop();
  history = new BillHistoryStore(BillType.SALE);
});

beforeEach(() => {
  vi.clearAllMocks();
  vi.mocked(asyncConfirmAlert).mockResolvedValue(true);
  vi.mocked(SecurityCodePrompt.show).mockResolvedValue(demoSecurityCode);
});

const online = () => stores.accountsStore.onlinePayAccount?.id ?? 0;

/** One piece for 100. */
function soldForm() {
  const [sku] = (
    ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }) as never as {
      rows: { tenantSpuId: number; colorId: number; sizeId: number }[];
    }
  ).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 100, money: 100 };
  return { isPend: 0, details: [line], fin: { balance: 0 } };
}

/** A sale for 100 that was paid by scan, as the list shows it. */
async function scannedSale(isPaid = true, { compId = 0, own = 0 } = {}) {
  number += 1;
  const stored = { typeId: 16, money: own, payFlag: 1, tallyType: 1 };
  const phone = { typeId: 16384, accountId: online(), payFlag: 0, tallyType: 2 };
  const { val } = ask('vx-rofa-saveBill', {
    ...soldForm(),
    main: { hashKey: `cancel ${number}`, compId, proDate: dateText(), totalMoney: 100 },
    payways: [...(own ? [stored] : []), { ...phone, money: 100 - own }],
  }) as { val: number };
  if (isPaid) payByScan(ask, val);
  await history.reload();
  const row = history.dataSource.find(({ key }) => key === String(val));
  if (!row) throw new Error('The sale is not in the list');
  return row;
}

const isListed = async (key: string | number) => {
  await history.reload();
  return history.dataSource.some((row) => row.key === key);
};

test('money paid by scan goes back only after the security code', async () => {
  const sale = await scannedSale();
  const before = total('account', online());
  vi.mocked(SecurityCodePrompt.show).mockResolvedValueOnce(undefined);
  await cancelSavedBill(BillType.SALE, sale);
  expect(await isListed(sale.key)).toBe(true);
  await cancelSavedBill(BillType.SALE, sale);
  expect(asyncConfirmAlert).toHaveBeenLastCalledWith(
    expect.objectContaining({ message: `${t('cancelOrderAutoRefund')}\n退还扫码收款 ¥100.00` }),
  );
  expect(await isListed(sale.key)).toBe(false);
  expect(total('account', online())).toBe(before - 100);
  expect(showError).not.toHaveBeenCalled();
});

test('a sale for which no code was scanned is cancelled without the shop’s own, on its page as in the list', async () => {
  const listed = await scannedSale(false);
  await cancelSavedBill(BillType.SALE, listed);
  const { key } = await scannedSale(false);
  const details = new SaleBillDetailsStore(Number(key));
  await details.load();
  await cancelSavedBill(BillType.SALE, details.cancellable as CancellableBill);
  expect(SecurityCodePrompt.show).not.toHaveBeenCalled();
  expect([await isListed(listed.key), await isListed(key)]).toEqual([false, false]);
});

test('a sale of which a phone has paid a part gives that back after the security code, from its page and from the list', async () => {
  const before = total('account', online());
  for (const isOnPage of [false, true]) {
    const { key, ver } = await scannedSale(false);
    ask('vx-rofa-salesbill-launchMisOnlinePay', { billId: key, payCode: '134567890123456780' });
    // It becomes dearer while its customer types his password.
    const [line] = soldForm().details;
    const phone = { typeId: 16384, accountId: online(), payFlag: 0, tallyType: 2, money: 200 };
    ask('vx-rofa-saveBill', {
      ...soldForm(),
      details: [{ ...line, num: 2, money: 200 }],
      main: { id: key, ver, hashKey: `dearer ${key}`, proDate: dateText(), totalMoney: 200 },
      payways: [phone],
    });
    for (const _look of [1, 2]) ask('vx-rofa-salesbill-checkMisPayFlag', { billId: key });
    expect(total('account', online())).toBe(before + 100);
    await history.reload();
    const details = new SaleBillDetailsStore(Number(key));
    await details.load();
    const listed = history.dataSource.find((row) => row.key === key);
    await cancelSavedBill(
      BillType.SALE,
      (isOnPage ? details.cancellable : listed) as CancellableBill,
    );
    expect(showError).not.toHaveBeenCalled();
    expect(await isListed(key)).toBe(false);
    expect(total('account', online())).toBe(before);
  }
  expect(SecurityCodePrompt.show).toHaveBeenCalledTimes(2);
});

test('a customer whose former debt is cancelled owes nothing on the bill that is being made', async () => {
  const { saleEditorStore } = stores;
  const mobile = '13800770077';
  const compId = ask('vx-mdm-saveCustomer', { userName: '作废客户', mobile }).val as number;
  const debt = { hashKey: 'debt', compId, proDate: dateText(), totalMoney: 100 };
  const sale = ask('vx-rofa-saveBill', { ...soldForm(), main: debt, payways: [] });
  await saleEditorStore.buyer.choose({ id: compId, name: '作废客户' });
  expect(saleEditorStore.customer?.balance).toBe(-100);
  const row = { key: sale.val as number, billNo: '', compId, isCurrShopDocuments: true };
  await cancelSavedBill(BillType.SALE, row);
  await expect.poll(() => saleEditorStore.customer?.balance).toBe(0);
});

test('without cover the shop is asked to top up, and only this bill’s top-up ends it', async () => {
  const sale = await scannedSale();
  post(-1, dateText(), [{ what: 'account', a: online(), num: -total('account', online()) }]);
  const onCancelled = vi.fn();
  await cancelSavedBill(BillType.SALE, sale, onCancelled);
  expect(OrderQRCodePayDialog.show).toHaveBeenCalledOnce();
  expect(await isListed(sale.key)).toBe(true);
  EventBus.emit(EventConst.RefundRecharge, [{ billId: -5 }]);
  expect(onCancelled).not.toHaveBeenCalled();
  EventBus.emit(EventConst.RefundRecharge, [{ billId: Number(sale.key) }]);
  expect(OrderQRCodePayDialog.dismiss).toHaveBeenCalledOnce();
  expect(onCancelled).toHaveBeenCalledOnce();
});

test('whoever may cancel nothing takes back his own sale from the list, as long as it isn’t paid', async () => {
  await openTestShopAs('13800000003');
  const [{ id: compId }] = await CustomerQuery.getCustomerItems();
  post(-2, dateText(), [{ what: 'stored', a: compId, num: 30 }]);
  history = new BillHistoryStore(BillType.SALE);
  const partly = await scannedSale(false, { compId, own: 30 });
  const { key: billId } = await scannedSale(false, { compId });
  ask('vx-rofa-salesbill-checkMisPayFlag', { billId, becomesDebt: 1 });
  const main = { hashKey: 'owed', compId, proDate: dateText(), totalMoney: 100 };
  const onCredit = { ...soldForm(), main, payways: [] };
  const { val: id, ver } = ask('vx-rofa-saveBill', onCredit) as { val: number; ver: number };
  const phone = { typeId: 16384, accountId: online(), money: 100, payFlag: 0, tallyType: 2 };
  ask('vx-rofa-saveBill', { ...onCredit, main: { ...main, id, ver }, payways: [phone] });
  await history.reload();
  const owed = history.dataSource.filter(({ key }) => [billId, String(id)].includes(String(key)));
  const sales = [await scannedSale(false), partly, await scannedSale(), ...owed];
  expect(sales.map((row) => mayCancelBill('', row))).toEqual([true, true, false, false, false]);
  for (const row of sales) await cancelSavedBill(BillType.SALE, row);
  const flags = sales.map(
    ({ key }) => (ask('vx-rofa-getBillFull', { id: key }) as { main: { flag: number } }).main.flag,
  );
  expect(flags).toEqual([-1, -1, 1, 1, 1]);
  expect(SecurityCodePrompt.show).not.toHaveBeenCalled();
});
