import dayjs from 'dayjs';
import { beforeAll, expect, test, vi } from 'vitest';
import { insert, records } from '../../../server/core/records/record';
import { ask, openTestShop, openTestShopAs, removeAll } from '../../bill/testShop';
import { CommonGoodsSelectionStore } from '../../goods/picker/CommonGoodsSelectionStore';
import { ActGroupFlag } from '../activities/ActivityApi';
import { type FlashSale, SecondKillApi } from './SecondKillApi';
import { SecondKillDetailsStore } from './SecondKillDetailsStore';
import { SecondKillEditStore } from './SecondKillEditStore';
import { SecondKillListStore } from './SecondKillListStore';

beforeAll(openTestShop);

const hour = (from: number) => dayjs().startOf('hour').add(from, 'hour').toDate();

async function filled(start = 1) {
  const goods = new CommonGoodsSelectionStore({});
  await goods.reload();
  const store = new SecondKillEditStore();
  store.setTime('startDate', hour(start));
  store.setTime('endDate', hour(start + 2));
  store.chooseGoods(goods.dataSource[0]);
  store.setPrice(59.999);
  store.set('stockNum', 20);
  return store;
}

test.each([
  ['0', undefined],
  ['9', undefined],
  ['10', undefined],
  ['100', undefined],
  ['00', 'inputIntNumLimit'],
  ['05', 'inputIntNumLimit'],
  ['101', 'inputIntNumLimit'],
  ['100.0', 'inputIntNumLimit'],
  ['', 'inputIntNumLimit'],
])('a limit of "%s" pieces', (text, fault) => {
  expect(new SecondKillEditStore().setLimitNum(text)).toBe(fault);
});

test('it ends after it has begun, and a limit is at least one piece', async () => {
  const store = await filled();
  expect(store.setTime('endDate', hour(1))).toBe('endTimeLaterStartTime');
  store.set('limitFlag', '1');
  expect(store.check()).toBe('pleaseInputLimitBuyNum');
  store.setLimitNum('0');
  expect(store.check()).toBe('pleaseInputLimitBuyNum');
  store.setLimitNum('2');
  expect(store.check()).toBeUndefined();
});

test('its end can be taken as it is proposed, and goods have one at a time', async () => {
  removeAll('secondKill');
  const store = await filled();
  store.set('endDate', undefined);
  expect(store.setTime('endDate', store.proposed('endDate'))).toBeUndefined();
  expect(store.sale.endDate).toContain(dayjs(hour(2)).format('HH:00:00'));
  await store.save();
  const other = await filled(0);
  await expect(other.save()).rejects.toThrow('已有秒杀');
  other.setTime('endDate', hour(1));
  await other.save();
});

test('a flash sale stands in the tab of its time, with what the mall has sold', async () => {
  removeAll('secondKill');
  for (const start of [0, 5]) await (await filled(start)).save();
  const list = new SecondKillListStore();
  const listed = async (index: number) => {
    list.setTab(index);
    await list.reload();
    return list.dataSource.map(({ groupFlag }) => groupFlag);
  };
  const { notStarted, inProgress } = ActGroupFlag;
  expect(await listed(1)).toEqual([notStarted]);
  expect(await listed(2)).toEqual([inProgress]);
  expect(await listed(3)).toEqual([]);
  expect(await listed(0)).toEqual([notStarted, inProgress]);
  expect(list.nextChange).toBe(hour(2).getTime());

  const [, running] = list.dataSource;
  const { tenantSpuId } = running.goodsItem;
  const line = { tenantSpuId, num: 3, price: 100, realPrice: 59, money: 177 };
  const { val: id } = ask('vx-rofa-saveBill', {
    isPend: 0,
    payways: [],
    fin: { balance: 0 },
    main: { hashKey: 'mall', shopId: 11, compId: customer(), totalMoney: 177 },
    details: [{ ...line, ...sku(tenantSpuId), secondKillActId: running.id }],
  });
  const details = new SecondKillDetailsStore(running.id);
  await details.load();
  expect(details.figures.map(({ value }) => value)).toEqual([3, 177, 1, 17]);
  expect(details.sale).toMatchObject({ execNum: 60, stockNum: 20 });

  const { main, details: sold } = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  ask('vx-rofa-saveBill', {
    isPend: 0,
    payways: [],
    fin: { balance: 0 },
    main: {
      hashKey: 'back',
      shopId: 11,
      compId: main.compId,
      relBillId: id,
      totalMoney: -59,
      srcType: 9,
    },
    details: [{ ...line, ...sku(tenantSpuId), relBillDetId: sold[0].id, num: -1, money: -59 }],
  });
  await details.load();
  expect(details.figures.map(({ value }) => value)).toEqual([2, 118, 1, 18]);
});

test('a device whose clock runs ahead asks until the server has begun the sale', async () => {
  const { notStarted, inProgress } = ActGroupFlag;
  const time = (minutes: number) => dayjs().add(minutes, 'minute').format('YYYY-MM-DD HH:mm:ss');
  const sale = { id: 1, startDate: time(1), endDate: time(600) };
  const asked = vi.spyOn(SecondKillApi, 'page');
  const answer = (groupFlag: ActGroupFlag) =>
    asked.mockResolvedValue({ data: { rows: [{ ...sale, groupFlag } as FlashSale] } } as never);
  answer(notStarted);
  const list = new SecondKillListStore();
  await list.reload();
  vi.useFakeTimers();
  const stop = list.watchNextChange();
  try {
    await vi.advanceTimersByTimeAsync(90_000);
    expect(list.dataSource[0].groupFlag).toBe(notStarted);
    answer(inProgress);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(list.dataSource[0].groupFlag).toBe(inProgress);
  } finally {
    stop();
    vi.useRealTimers();
    asked.mockRestore();
  }
});

const session = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
const customer = () => insert('sc_user_cust', { userName: '商城客人', rank: 0 }, session).id;
function sku(tenantSpuId: number) {
  const [{ colorId, sizeId }] = records('dres_style_detail', { tenantSpuId }, session);
  return { colorId, sizeId };
}

test('without the right there is none', async () => {
  const store = await filled();
  await openTestShopAs('13800000003');
  await expect(store.save()).rejects.toThrow('权限');
});
