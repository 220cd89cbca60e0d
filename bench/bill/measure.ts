import { autorun, runInAction } from 'mobx';
import { test } from 'vitest';
import { openTestShop, setParameters } from '../../src/bill/testShop';
import { GoodsItem } from '../../src/db/GoodsItem';

const FRAME_MS = 16;
const LINES = 500;
const RUNS = 30;

const goods = (id: number) =>
  new GoodsItem({ spuID: id, tenantSpuId: id, colorID: 1, sizeID: 1, price1: 99.9, price2: 89.9 });

function median(work: (run: number) => void) {
  const times = Array.from({ length: RUNS }, (_, run) => {
    const start = performance.now();
    work(run);
    return performance.now() - start;
  });
  return times.sort((a, b) => a - b)[RUNS / 2];
}

function report(what: string, ms: number) {
  console.log(`${what}: ${ms.toFixed(1)} ms (a frame: ${FRAME_MS} ms)`);
}

test('a long bill', async () => {
  const store = await openTestShop();
  await setParameters({ enable_multiple_stdprice: '1' });
  runInAction(() => {
    for (let id = 1; id <= LINES; id += 1) store.addDetailItem(goods(id));
  });
  // What the editor shows is worked out anew after every change.
  autorun(() => [
    store.saleSections,
    store.totalMoney,
    store.totalNum,
    store.promotions.timeLimitedStyles,
    store.shownSums,
    store.isRoundedApart,
  ]);

  report(
    `repricing ${LINES} lines`,
    median((run) => store.updateDiscount(90 - run)),
  );
  report(
    `typing a discount of ${LINES} lines`,
    median((run) => store.typeDiscount((90 - run) / 100)),
  );
  store.typeDiscount();
  report(
    'one more piece of goods on the bill',
    median(() => store.enableAddOrStash('1_1_1') && store.addDetailItem(goods(1))),
  );
  report(
    'a scanned piece of other goods',
    median((run) => store.enableAddOrStash('9_1_1') && store.addDetailItem(goods(10_000 + run))),
  );
});
