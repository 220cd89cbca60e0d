import { runInAction } from 'mobx';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { addFlows } from '../../../server/core/records/ledger';
import { AppAlert } from '../../components/popup/AppAlert';
import { plus } from '../../core/numbers/DecimalMath';
import { updateLanguage } from '../../core/texts/i18n';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillType } from '../BillType';
import { BillModel } from '../editor/BillModel';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { ask, openTestShop, setParameters } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';
import { switchScoreDeduction } from './points/deductScore';

let store: SaleEditorStore;
let goods: GoodsItem[];
const asked = vi.spyOn(AppAlert, 'alert');

beforeAll(async () => {
  store = await openTestShop();
  goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 2 });
  await setParameters({ sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}' });
});
afterAll(() => updateLanguage('zh-Hans-CN'));

async function openPayment() {
  const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  return page;
}

async function begin(price: number, userName?: string, score = 0) {
  store.reset();
  if (userName) {
    const { val } = ask('vx-mdm-saveCustomer', { userName });
    if (score) addFlows(val, store.date, [{ what: 'score', a: val, num: score }]);
    await store.buyer.choose({ id: val, name: userName });
  }
  await store.addDetailItem(GoodsItem.copy(goods[0], { price1: price }));
}

const sayYes = () =>
  asked.mockReset().mockImplementation((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());

/** Takes so much for the sale; tells what is asked first, and says yes. */
async function take(money?: number) {
  const page = await openPayment();
  if (money) page.takeOnly(money);
  sayYes();
  const off = store.favorMoney;
  const paid = await page.onPayingConfirm();
  page.close();
  const id = Number(paid?.data.val);
  expect(id).toBeGreaterThan(0);
  return { id, off, questions: asked.mock.calls.map(([, message]) => message) };
}

async function exchange() {
  await begin(100, '换货');
  await store.addDetailItem(goods[1], -1);
  runInAction(() => {
    store.detailItems[0].realPrice = plus(store.detailItems[1].realPrice, 100);
  });
  return take(40);
}

async function roundDown() {
  await setParameters({ rofa_sales_auto_favor_config: '{"enable":true,"rule":1}' });
  await begin(9, '抹零');
  const taken = await take();
  expect(taken.off).toBe(9);
  await setParameters({ rofa_sales_auto_favor_config: '' });
  return taken;
}

async function correct(id: number) {
  const detail = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  const bill = new BillModel(detail.main);
  runInAction(() => bill.applyDetail(detail));
  await store.loadEditor(bill, 'edit');
  return take();
}

test('the units that points leave of a price are no deep discount', async () => {
  await begin(19, '积分', 1000);
  const page = await openPayment();
  switchScoreDeduction(store, true);
  expect(store.totalMoney).toBe(9);
  page.eraseMoney('eraseUnit');
  sayYes();
  expect([(await page.onPayingConfirm())?.isPaid, asked.mock.calls]).toEqual([true, []]);
  page.close();
});

test('a digit that is missing is noticed, whoever buys', async () => {
  await begin(300);
  const { questions } = await take(30);
  expect(questions).toEqual([expect.stringContaining('10%')]);
});

test.each(['zh-Hans-CN', 'zh-Hant-TW', 'en', 'es', 'ja', 'ka', 'ru', 'th'])(
  'in %s a deposit that is typed as the price is asked about, and nothing that is agreed',
  async (language) => {
    await updateLanguage(language);
    await begin(100, '订金');
    const { id, questions } = await take(40);
    expect(questions).toEqual([expect.stringMatching(/60\s?%.*40\s?%|40\s?%.*60\s?%/)]);

    const corrected = await correct(id);
    await begin(100);
    const haggled = await take(40);
    await begin(100, '老客');
    const known = await take(60);
    const silent = [corrected, haggled, known, await exchange(), await roundDown()];
    expect(silent.flatMap((taken) => taken.questions)).toEqual([]);
  },
);
