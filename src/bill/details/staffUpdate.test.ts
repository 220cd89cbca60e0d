/*
 * Runs the page that changes who sold a bill against a test shop, and checks the result in the
 * server's sales list. One partly returned sale is saved up front, and both tests work on it
 * through `id`, so its sellers carry over from step to step. `openPage` loads the sale first and
 * then builds the staff page on it, while `soldBy` asks the server afresh who has the sale.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { dateText, update } from '../../../server/core/records/record';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { ask, openTestShop, setParameters } from '../testShop';
import type { BillFullRecord } from './BillFullRecord';
import { SaleBillDetailsStore } from './SaleBillDetailsStore';
import { StaffUpdateStore } from './StaffUpdateStore';

const [FORMER, SELLER, HELPER] = [102, 103, 106];

let id: number;

/** Goods for 200, of which one piece came back: the sale can't be edited any more. */
beforeAll(async () => {
  await openTestShop();
  await DbSyncSvc.execTasks(['hr_staff'], true);
  const [{ tenantSpuId, colorId, sizeId }] = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const { shopId } = stores.commonStore;
  const accountId = stores.accountsStore.availableAccounts[0].id;
  // Money follows the pieces: 2 come to 200 paid, -1 to -100. What `more` brings is spread last,
  // so it wins over these defaults.
  const save = (hashKey: string, num: number, more: { line?: object; main?: object }) =>
    ask('vx-rofa-saveBill', {
      isPend: 0,
      details: [{ tenantSpuId, colorId, sizeId, num, price: 100, realPrice: 100, ...more.line }],
      payways: [{ typeId: 1, accountId, money: num * 100, payFlag: 1, tallyType: 1 }],
      main: { hashKey, shopId, compId: 0, ownerId: FORMER, totalMoney: num * 100, ...more.main },
    }).val;
  id = save('sold by another one', 2, { line: { money: 200 } });
  // The return must name the line that it takes from, and that line has an id only once the sale
  // is saved.
  const [{ id: relBillDetId }] = ask('vx-rofa-getBillFull', { id, isPend: 0 }).details;
  save('one came back', -1, {
    line: { money: -100, relBillDetId },
    main: { srcType: 9, relBillId: id },
  });
});

async function openPage() {
  const details = new SaleBillDetailsStore(id);
  await details.load();
  const page = new StaffUpdateStore(details);
  await page.load();
  // An id that the picker doesn't list changes nothing here; the later expectations would show it.
  const choose = (staffId: number) => {
    const staff = page.picker.staffs.find((one) => one.id === staffId);
    if (staff) page.toggle(staff);
  };
  return { details, page, choose };
}

const soldBy = (ownerId: number) =>
  ask('vx-mdm-getSalesBillList', {
    ownerId,
    proDateGte: dateText(),
    proDateLte: dateText(),
    pageSize: 0,
  }).rows.some((row: { id: number; bill?: number }) => (row.bill ?? row.id) === id);

/** Its money and its goods. */
const staying = ({ main, payways, fin, details = [] }: BillFullRecord) => ({
  payways,
  fin,
  main: [main.totalMoney, main.payMoney, main.proDate, main.returnFlag],
  goods: details.map(({ num, money, returnNum }) => [num, money, returnNum]),
});

test('a sale that can’t be edited is given to those who made it, and stays as it is', async () => {
  const { details, page, choose } = await openPage();
  expect(details.footerOptions).not.toContain('edit');
  expect(details.navOptions).toContain('changeStaff');
  const former = staying(details.billItem as BillFullRecord);
  expect(page.canSave).toBe(false);
  choose(SELLER);
  await page.save();
  await details.load();
  expect(details.main?.ownerId).toBe(SELLER);
  expect(staying(details.billItem as BillFullRecord)).toEqual(former);
  // With the setting as it was, the choice replaces the former seller; with '1' below, it joins
  // her.
  expect([FORMER, SELLER].map(soldBy)).toEqual([false, true]);

  await setParameters({ achie_avg_model: '1' });
  const shared = await openPage();
  shared.choose(HELPER);
  await shared.page.save();
  expect([SELLER, HELPER].map(soldBy)).toEqual([true, true]);
  // Who has the page of before hears that others have named somebody, too.
  choose(FORMER);
  const alert = vi.spyOn(AppAlert, 'alert');
  // The order matters: keeping the others' sellers leaves FORMER off the sale, so the same page
  // meets the conflict again and can then overwrite it.
  for (const [button, isSold] of [
    ['保留他人的', false],
    ['保存我的', true],
  ] as const) {
    alert.mockImplementation((_title, message, buttons) => {
      // Without the `m` flag, `$` is the end of the whole message, so the sellers must be the last
      // thing it names as changed.
      if (buttons) expect(message).toMatch(/他人刚刚也修改了.*\n营业员$/s);
      buttons?.find(({ text }) => text === button)?.onPress?.();
    });
    await page.save();
    expect(soldBy(FORMER)).toBe(isSold);
  }
  await setParameters({ achie_avg_model: '0' });
});

test('who has left is taken off a sale that others share with her', async () => {
  await setParameters({ achie_avg_model: '1' });
  // The saves before may have raised the version, so it is read just before it is sent.
  const { ver } = ask('vx-rofa-getBillFull', { id, isPend: 0 }).main;
  ask('vx-rofa-salesbill-changeSellers', { id, ver, ownerIds: `${SELLER},${HELPER}` });
  const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  update('hr_staff', HELPER, { flag: 0 }, boss);
  // The record was changed on the server only; the device has to fetch it before the page opens.
  await DbSyncSvc.execTasks(['hr_staff'], true);
  const { page } = await openPage();
  // Looked up in `staffsList`, not in `staffs` as `choose` does; toggling her there takes her off,
  // and SELLER stays.
  const former = page.picker.staffsList.find((one) => one.id === HELPER);
  expect(former?.userName).toBeTruthy();
  if (former) page.toggle(former);
  await page.save();
  expect([SELLER, HELPER].map(soldBy)).toEqual([true, false]);
  await setParameters({ achie_avg_model: '0' });
});
