/*
 * Tests how the manager leads a user through the first tasks, with the server's record store
 * behind it, so that what is reported can be read back by loading the list again. All tests share
 * one manager. Before each of them the stored rows are set back and a new session is set up, while
 * rows and mocks that a test adds are taken away in the test itself.
 */
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { insert, records, update } from '../../../../server/core/records/record';
import { openTestShop } from '../../../bill/testShop';
import { stores } from '../../../core/stores';
import { navigationRef } from '../../../navigation/navigationRef';
import { NetClient } from '../../../net/NetClient';
import { NewbieTaskManager } from './NewbieTaskManager';
import { NewbieTaskSteps, TaskStatus } from './newbieTaskSteps';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const { InProgress, Completed, ReOpen } = TaskStatus;

const manager = NewbieTaskManager.shared();
/**
 * Stands in for the navigator, so that the opening of the last page can be counted without any
 * screens.
 */
const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
/**
 * Gives undefined for a task that the list lacks or that isn't shown in this shop.
 */
const stateOf = (code: string) =>
  manager.countedApplicableTasks.find((task) => task.code === code)?.state;

beforeAll(() => openTestShop());

// The rows have to be set back before `setup`, which reads them and would otherwise go on with a
// task that an earlier test had begun.
beforeEach(async () => {
  for (const { id } of records('beginnerTask', {}, BOSS)) {
    update('beginnerTask', id, { state: 0, hideCard: false }, BOSS);
  }
  manager.endSession();
  navigate.mockClear();
  await manager.setup();
});

test('somebody who makes his first sale in his own way has learned it, on each device', async () => {
  const done = manager.completedApplicableCount;
  await manager.updateTaskStatus('createSalesBill', InProgress);
  // Has to follow the update, which clears the current task.
  manager.startTask('createSalesBill');
  expect(manager.recommendedTasks[0].code).toBe('createSalesBill');
  expect(manager.isDue('createSalesBill')).toBe(true);
  expect(manager.isDue('createSalesBillToPay')).toBe(false);
  // The last step is reported without the ones before it, and finishes the task all the same.
  await manager.report('createSalesBillPay');
  expect(navigate).toHaveBeenCalledExactlyOnceWith('NewbieTaskDoneScreen', {
    taskName: '开一张销售单',
  });
  // Ending the session empties the manager, so the count below comes from the server and not from
  // memory.
  manager.endSession();
  await manager.setup();
  expect(manager.completedApplicableCount).toBe(done + 1);
  expect(manager.currentTask).toBe(undefined);
});

test('a member card is explained one field after the other, and may be filled in in another order', async () => {
  const due = () =>
    NewbieTaskSteps.createVipCard.map(({ key }) => key).filter((key) => manager.isDue(key));
  manager.startTask('createVipCard');
  await manager.report('createVipCardEdit', 'createVipCardEditLogo');
  expect(due()).toEqual(['createVipCardEditName']);
  await manager.report('createVipCardEditName');
  expect(due()).toEqual(['createVipCardEditBg']);
  // Saving ends the task although `createVipCardEditBg` was still due.
  await manager.report('createVipCardEditSave');
  expect(stateOf('createVipCard')).toBe(Completed);
});

test('what is done without being shown counts too, without a word, and leaves the shown task open', async () => {
  await manager.updateTaskStatus('createSalesBill', InProgress);
  manager.startTask('createSalesBill');
  // None of these belongs to the shown task. Outside it only a step that ends its own task counts,
  // here `printLabelDone`.
  await manager.report('printLabelEntry', 'printLabelSelectSource', 'printLabelDone');
  expect([stateOf('usePrintLabel'), stateOf('createSalesBill')]).toEqual([Completed, InProgress]);
  expect(manager.currentTask).toBe('createSalesBill');
  expect(navigate).not.toHaveBeenCalled();
});

test('who begins in a shop that has sold for years has everything to learn', () => {
  expect(['createSalesBill', 'createSpu', 'createCustomer'].map(stateOf)).toEqual([0, 0, 0]);
});

test('what somebody else has done since is found in the books', async () => {
  const found = () => [stateOf('createSalesBill'), stateOf('createSalesBackBill')];
  expect(found()).toEqual([0, 0]);
  const session = { ...BOSS, userId: 102 };
  // The sale is entered by user 102, yet the task of user 101 is found done at the next load.
  const { id } = insert('sale', { proDate: '2020-01-02', salesNum: 2, backNum: 0 }, session);
  await manager.loadTasks();
  expect(found()).toEqual([Completed, 0]);
  // With the flag at 0 the sale no longer counts, and the task is open again.
  update('sale', id, { flag: 0 }, session);
  // A bill with nothing but returned goods counts for the return task and not for the sale.
  const back = insert('sale', { proDate: '2020-01-03', salesNum: 0, backNum: -1 }, session);
  await manager.loadTasks();
  expect(found()).toEqual([0, Completed]);
  update('sale', back.id, { flag: 0 }, session);
});

test('one task is shown at a time; a learned one can be done again, and stays learned', async () => {
  await manager.updateTaskStatus('createSpu', Completed);
  await manager.updateTaskStatus('createSalesBill', InProgress);
  await manager.updateTaskStatus('createSpu', InProgress);
  // Taking up a learned task makes it `ReOpen`, and the one that was running falls back to 0.
  expect([stateOf('createSpu'), stateOf('createSalesBill')]).toEqual([ReOpen, 0]);
  manager.endSession();
  await manager.setup();
  // `ReOpen` counts as running, so a new session goes on with it.
  expect(manager.currentTask).toBe('createSpu');
  await manager.updateTaskStatus('createCustomer', InProgress);
  expect([stateOf('createSpu'), stateOf('createCustomer')]).toEqual([Completed, InProgress]);
});

test('what was just learned isn’t offered as the next one, whatever the network does', async () => {
  const { code } = manager.recommendedTasks[0];
  manager.startTask(code);
  // Begun before the task is finished. Finishing raises the manager's load count, so this older
  // answer is dropped when it comes.
  const older = manager.loadTasks();
  const post = vi.spyOn(NetClient, 'post').mockRejectedValue(new Error('offline'));
  await manager.report(...NewbieTaskSteps[code].map(({ key }) => key));
  post.mockRestore();
  await older;
  expect(navigate).toHaveBeenCalledOnce();
  expect(manager.recommendedTasks.map((task) => task.code)).not.toContain(code);
});

test('stickers are offered beside the tasks', () => {
  expect(manager.newbieTasks?.marketReceiveCustFunc).toMatchObject([
    { code: 'touchSticker', title: '碰一碰贴纸' },
  ]);
});

test('without the list he still hears that he has done it', async () => {
  manager.startTask('createCustomer');
  // The page is opened before the server is told, so a failing request can't hold it back.
  const post = vi.spyOn(NetClient, 'post').mockRejectedValue(new Error('offline'));
  await manager.report('createCustomer', 'createCustomerSave');
  post.mockRestore();
  expect(navigate).toHaveBeenCalledOnce();
});

test('scan pay is told once a session, also to a server that doesn’t keep it', async () => {
  runInAction(() => {
    stores.commonStore.onlinePay.isOpen = true;
  });
  for (const { id } of records('beginnerTask', { code: 'useScanPay' }, BOSS)) {
    update('beginnerTask', id, { state: 0 }, BOSS);
  }
  // Taken before the spy is set, so that the mock can pass other calls on without calling itself.
  const { post } = NetClient;
  // Progress is answered as a success but not stored, so each load still finds the task open. Only
  // the manager's own flag then prevents a second report.
  const told = vi.spyOn(NetClient, 'post').mockImplementation(((url: string, form: never) => {
    const { apiKey } = form as { apiKey: string };
    return apiKey.includes('Progress') ? Promise.resolve({ data: {} }) : post(url, form);
  }) as typeof post);
  // Clears that flag, which the setup before the test may have set already.
  manager.endSession();
  await manager.loadTasks();
  await manager.loadTasks();
  const reports = told.mock.calls.filter(([, form]) => form?.apiKey?.includes('Progress'));
  told.mockRestore();
  expect(reports).toHaveLength(1);
});

test('nobody learns to take payments by phone where the shop has none', () => {
  expect(stateOf('useScanPay')).toBeDefined();
  runInAction(() => {
    stores.commonStore.tenantParams.rofa_close_scan_pay = '1';
  });
  // The list isn't loaded again: the getter filters it anew when the parameter changes.
  expect(stateOf('useScanPay')).toBeUndefined();
  runInAction(() => {
    stores.commonStore.tenantParams.rofa_close_scan_pay = '0';
  });
});

test('the card can be closed when all is done, and is gone for good', async () => {
  expect(manager.isCardHidden).toBe(true);
  // Until this is set the card isn't meant for the user, and is hidden even with a loaded list.
  stores.commonStore.userBizParams = { rofa_need_beginner_task: '1' };
  expect(manager.isCardHidden).toBe(false);
  expect(manager.canCloseCard).toBe(false);
  // Walks the list as it was at the start, though each update loads a new one.
  for (const { code } of manager.countedApplicableTasks) {
    await manager.updateTaskStatus(code, Completed);
  }
  expect(manager.canCloseCard).toBe(true);
  await manager.hideHomepageCard();
  // The new session shows that the hiding was stored, since `hideHomepageCard` also notes it in
  // memory.
  manager.endSession();
  await manager.setup();
  expect(manager.isCardHidden).toBe(true);
});
