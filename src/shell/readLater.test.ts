/*
 * Checks that what a page shows beside its rows is fetched again after its request was lost. Each
 * case names the server method to lose and builds a store with a way to open it and a way to read
 * the value. The test drops that method, opens the page, lets requests through again and calls
 * loadAgain until the value is there. Undefined stands for not loaded throughout.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { testControl } from '../../server/core/testControl';
import { localAdapter } from '../../server/testShop';
import { OAMarketGoodsStore } from '../ai/operations/OAMarketGoodsStore';
import { ask, openTestShop } from '../bill/testShop';
import { WrCommonStore } from '../chain/links/WrCommonStore';
import { AppAlert } from '../components/popup/AppAlert';
import { loadAgain } from '../core/loading/loadAgain';
import { DateUtl } from '../core/numbers/DateUtl';
import { stores } from '../core/stores';
import { CustomerDetailsStore } from '../customer/file/CustomerDetailsStore';
import { IncomeChartStore } from '../finance/inExp/IncomeChartStore';
import { InExpType } from '../finance/inExp/InExpType';
import { GoodsStatisticalStore } from '../goods/statistics/GoodsStatisticalStore';
import { CustomerCouponsStore } from '../marketing/coupons/held/CustomerCouponsStore';
import { NetClient } from '../net/NetClient';
import { ETicketStore } from '../purchase/ticket/ETicketStore';
import { PerformanceSetStore } from '../settings/performance/PerformanceSetStore';
import { findChainReports } from '../statistics/diary/chainReports';
import { ProfitStatStore } from '../statistics/profit/ProfitStatStore';

// Nobody is there to answer an alert, so it is kept from opening.
vi.spyOn(AppAlert, 'alert').mockReturnValue();
beforeAll(() => openTestShop());
// Each case drops requests, so control and adapter are set up anew before the next one.
beforeEach(() => {
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
});

/** Opens what a page shows, and gives what stands there beside its rows. */
type Page = () => { open: () => Promise<unknown>; shown: () => unknown };

/**
 * The third entry is a function because the list is built while the file loads, before the shop is
 * open. What it asks for and saves happens only inside its own test.
 */
const pages: [what: string, method: string, page: Page][] = [
  [
    'how many coupons a customer has',
    'vx-rofa-getStatisticBuyerCouponsForSeller',
    () => {
      const [{ id }] = ask('vx-mdm-user-cust-list', { flag: 1, pageNo: 1, pageSize: 1 }).rows;
      const store = new CustomerCouponsStore(id);
      return { open: () => store.reload(), shown: () => store.counts.total };
    },
  ],
  [
    'who belongs to a customer’s family',
    'vx-mdm-getFamilyList',
    () => {
      const [{ id }] = ask('vx-mdm-user-cust-list', { flag: 1, pageNo: 1, pageSize: 1 }).rows;
      // A member is saved first. With an empty list familyList[0] would stay undefined even after
      // a successful load.
      ask('vx-mdm-saveFamilyInfo', { id: '', custId: id, name: '小宝' });
      const store = new CustomerDetailsStore(id);
      return { open: () => store.loadFamilyList(), shown: () => store.familyList[0] };
    },
  ],
  [
    'the ring above the categories of income',
    'vx-rofa-finInExpBill-findClsSumChart',
    () => {
      // On the first day of a year there would be none.
      const [{ id: accountId }] = stores.accountsStore.availableAccounts;
      // One income of 5, dated today and paid in full to the first account, so that the chart of
      // this year has at least one category to name.
      ask('vx-rofa-finInBill-saveBill', {
        main: { hashKey: 'income of this year', proDate: DateUtl.currentDate() },
        details: [{ catId: 'in1', money: 5 }],
        payways: [{ accountId, money: 5, payFlag: 1, tallyType: 1 }],
      });
      const store = new IncomeChartStore(InExpType.INCOME);
      // The first category's name is read, because an empty chart is still a list and would count
      // as loaded.
      return { open: () => store.reload(), shown: () => store.chartListData[0]?.catName };
    },
  ],
  [
    'the sums of a style above their records',
    'vx-dres-loadGoodsStatisticalSum',
    () => {
      const [{ id }] = ask('vx-dres-spu-list', { flag: 1, pageSize: 1 }).rows;
      const store = new GoodsStatisticalStore(id);
      // Read without a fallback, since a stock of 0 is a result here and differs from undefined.
      return { open: () => store.reload(), shown: () => store.tileSums.stockNum };
    },
  ],
  [
    'what sales brought in all',
    'vx-rofa-diary-findProfitSum',
    () => {
      const store = new ProfitStatStore();
      return { open: () => store.reload(), shown: () => store.sumData };
    },
  ],
  [
    'what salespeople are to sell in a year',
    'vx-rofa-achieveGoal-findYear',
    () => {
      const store = new PerformanceSetStore();
      return { open: () => store.load(), shown: () => store.achieveGoalYearList[0] };
    },
  ],
  [
    'how many tickets wait to be stored',
    'vx-rofa-ticketBrief-count',
    () => {
      const store = new ETicketStore();
      // The count is 0 before anything was loaded, and 0 would pass as defined. It is turned into
      // undefined, so the case needs at least one open ticket.
      return { open: () => store.reload(), shown: () => store.openCount || undefined };
    },
  ],
  [
    'the way to the reports of a chain',
    'vx-rofa-chain-distSett-joinedDist',
    () => {
      const found: string[] = [];
      // The callback may run again when loading is repeated. That does no harm, as the list is
      // only searched for one entry and its length doesn't matter.
      const open = () => findChainReports(({ text }) => found.push(text));
      return { open, shown: () => found.find((text) => text === 'distributionCenter') };
    },
  ],
  [
    'by which rule goods are proposed for offers',
    'vx-rofa-operations-assistant-getStrategy',
    () => {
      const store = new OAMarketGoodsStore();
      return { open: () => store.reload(), shown: () => store.ruleTips[0] };
    },
  ],
  [
    'what a shop does with its wholesaler',
    'vx-rofa-chain-link-isConnected',
    () => {
      const store = new WrCommonStore();
      return {
        open: () => store.fetchIsWrConnected(),
        // false is what a lost answer leaves, so it is shown as undefined. Only a confirmed
        // connection counts as loaded.
        shown: () => store.isWrConnected || undefined,
      };
    },
  ],
];

test.each(pages)('%s comes with the next page when it was lost', async (_what, method, page) => {
  const { open, shown } = page();
  testControl.set(method, { drop: 'before' });
  // open has to end without an error although its request is lost; a rejection would fail the test
  // here.
  await open();
  // Proves that the value really depends on this method. Without it, a value that had been there
  // from the start would pass below.
  expect(shown()).toBeUndefined();
  // Must come before loadAgain, or the repeated request would be lost as well.
  testControl.reset();
  // loadAgain is called in each round until the value is there, as a store may set it only after
  // the call has ended.
  await vi.waitFor(async () => {
    await loadAgain();
    expect(shown()).toBeDefined();
  });
});
