// @vitest-environment jsdom
import { randomUUID } from 'node:crypto';
import { beforeAll, expect, test } from 'vitest';
import { linesOf } from '../../../server/bill/billLines';
import { callAs } from '../../../server/call';
import { sendingForm } from '../../../server/chain/sendingForm';
import { asUpstream, buyerAt, type Upstream, upstreamsOf } from '../../../server/chain/upstreams';
import type { Session } from '../../../server/core/people/session';
import { seededRandom } from '../../../server/core/random';
import { total } from '../../../server/core/records/ledger';
import { find, type Rec, records, roundMoney } from '../../../server/core/records/record';
import { localAdapter } from '../../../server/testShop';
import { ask, openTestShop } from '../../bill/testShop';
import { NetClient } from '../../net/NetClient';
import { ChainBillPayingStore } from './ChainBillPayingStore';
import { ChainPurchaseStore } from './ChainPurchaseStore';
import { distBillDetailStore } from './distBillDetailStore';
import { stockInTabs } from './stockInTabs';

const shop: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const STEPS = 80;
const random = seededRandom(13);

beforeAll(async () => {
  await openTestShop();
  NetClient.setRequestConfig({ adapter: localAdapter });
});

const there = (upstream: Upstream) => asUpstream(upstream, shop);
const purchasesFrom = ({ suppId }: Upstream, more = {}) =>
  records('purchase', { compId: suppId, flag: 1, ...more }, shop);

/** The shop follows where the other one has taken a bill back. */
function giveUp(upstream: Upstream) {
  for (const { billId, purBillId } of records('receiptDone', { flag: 1 }, shop)) {
    const isWithdrawn = find('sale', billId, there(upstream))?.flag === -1;
    if (isWithdrawn) ask('vx-rofa-cancelPurchaseBill', { id: purBillId });
  }
}

/** By how much the two books differ: what the shop has paid, nobody has told the other one. */
function difference(upstream: Upstream) {
  const paid = purchasesFrom(upstream).reduce((sum, { payMoney }) => sum + payMoney, 0);
  const buyer = buyerAt(upstream, shop).id;
  return roundMoney(total('balance', upstream.suppId) - paid - total('balance', buyer));
}

/** Something of a bill's money is let off, or comes on top. */
function extras(money: number) {
  const [favorMoney, otherCost] = random.pick([
    [0, 0],
    [5, 0],
    [0, 7],
  ]);
  const size = Math.abs(money) + otherCost - favorMoney;
  return { favorMoney, otherCost, totalMoney: roundMoney(money < 0 ? -size : size) };
}

/** The last bill of which the sender has got no money. */
function lastSent(upstream: Upstream) {
  const asked = { compId: buyerAt(upstream, shop).id, flag: 1, payMoney: 0 };
  return records('sale', asked, there(upstream)).pop();
}

/** Pieces go out or come back, on a new bill or instead of those on an earlier one. */
function send(upstream: Upstream) {
  const skus = records('dres_style_detail', {}, there(upstream));
  const pieces = Array.from({ length: random.int(1, 4) }, (): [Rec, number] => [
    ...([random.pick(skus), random.pick([-2, -1, 1, 2, 5])] as const),
  ]);
  const { id, ver }: Partial<Rec> = (random.chance(0.3) && lastSent(upstream)) || {};
  const form = sendingForm(pieces, buyerAt(upstream, shop), there(upstream), { id, ver });
  const main = { ...form.main, ...extras(form.main.totalMoney) };
  callAs(there(upstream), 'vx-rofa-saveBill', { ...form, main });
}

function withdraw(upstream: Upstream) {
  const id = lastSent(upstream)?.id;
  if (id) callAs(there(upstream), 'vx-rofa-cancellationBill', { id, hashKey: randomUUID() });
}

/** The shop takes in one of the bills that wait, or all of them. */
async function takeIn(isAll: boolean) {
  for (const { store, isWr } of (await stockInTabs()).filter((_tab, index) => index % 2 === 0)) {
    await store.reload();
    while (store.dataSource.length) {
      const detail = distBillDetailStore(random.pick(store.dataSource), { isWr });
      await detail.loadDistBillDetail();
      for (const code of detail.undecidedCodes) {
        detail.decide(code, { type: 'new', code: `${code}-${random.int(1, 9999)}` });
      }
      const { suppItem, chainBillInfo, details, prices, codeRepeatStrategy } = detail.stockInParams;
      const bill = [suppItem, chainBillInfo, details, prices, codeRepeatStrategy, isWr] as const;
      const page = new ChainBillPayingStore(new ChainPurchaseStore(...bill).payParams);
      if (random.chance(0.5)) page.accounts.setAmount(page.payAccounts[0].account, 100);
      await page.save();
      if (!isAll) break;
      await store.reload();
    }
  }
}

/** The shop sends goods back to the linked wholesaler, or changes such a bill. */
function sendBack(link: Upstream) {
  giveUp(link);
  const bought = purchasesFrom(link, { srcType: 19 }).flatMap(({ id }) => linesOf(id));
  const some = random.pick(bought.filter(({ num }) => num > 0));
  if (!some) return;
  const { tenantSpuId, colorId, sizeId } = some;
  const num = -random.int(1, 3);
  // With its other costs it brings no more than the goods have cost.
  const price = roundMoney(some.realPrice - 7.7);
  const money = roundMoney(num * price);
  const line = { tenantSpuId, colorId, sizeId, num, price, realPrice: price, money };
  const former = purchasesFrom(link, { srcType: 18 }).find(() => random.chance(0.4));
  const { id, ver }: Partial<Rec> = former ?? {};
  const head = { id, ver, srcType: 18, hashKey: randomUUID(), shopId: 11, compId: link.suppId };
  const bill = { details: [line], payways: [], fin: { balance: 0 }, isPend: 0 };
  try {
    ask('vx-rofa-savePurchaseBill', { main: { ...head, ...extras(money) }, ...bill });
  } catch (error) {
    // He takes back no more than the shop still has of him, nothing on a bill from before he sold it, and has
    // changed some of these bills himself.
    expect(String(error)).toMatch(/最多可退|由后来的单据|对方已修改/);
  }
}

test('whatever two businesses send each other, change and take back is the same in both books', async () => {
  const [office] = upstreamsOf(shop, 'chain');
  const [link] = upstreamsOf(shop, 'link');
  await takeIn(true);
  const before = [office, link].map(difference);
  for (let step = 0; step < STEPS; step += 1) {
    const upstream = random.pick([office, link]);
    const deed = random.next();
    if (deed < 0.5) send(upstream);
    else if (deed < 0.6) withdraw(upstream);
    else if (deed < 0.8) sendBack(link);
    else await takeIn(false);
  }
  await takeIn(true);
  for (const upstream of [office, link]) giveUp(upstream);
  expect([office, link].map(difference)).toEqual(before);
});
