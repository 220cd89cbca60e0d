// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { runInAction } from 'mobx';
import type { ComponentType } from 'react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { insert, records, update } from '../../../server/core/records/record';
import { openTestShop } from '../../bill/testShop';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DictType } from '../../db/DictType';
import { HomeFiguresStore } from '../../home/HomeFiguresStore';
import { asyncTaskNotifier } from '../../message/asyncTaskNotifier';
import { MenuScreen } from '../../navigation/MenuScreen';
import { measurePages } from '../../navigation/measurePages';
import { modalHosts } from '../../navigation/modalHosts';
import { renderPages } from '../../navigation/renderPages';
import { PlanState } from '../../stock/check/checkPlans';
import { GoodsIndexScreen } from './GoodsIndexScreen';

beforeAll(async () => {
  measurePages();
  await openTestShop();
  stores.homeFigures = new HomeFiguresStore();
});
afterEach(cleanup);

const { transferIn, purchase } = Features;

test.each([
  ['nothing but transfers of the chain finds them', [transferIn.chainTransferTab], '连锁调拨'],
  [
    'other goods too begins with these',
    [transferIn.chainTransferTab, purchase.query],
    '待入库货品',
  ],
])('who may see %s', async (_case, rights, title) => {
  vi.spyOn(PermissionSvc, 'hasPermission').mockImplementation((right) => rights.includes(right));
  await renderPages({ GoodsIndexScreen });
  expect(await screen.findByText(title)).toBeTruthy();
});

test('who comes for the open stock checks finds an old one, and the goods after it', async () => {
  vi.restoreAllMocks();
  const { unitId, shopId } = stores.commonStore;
  const plan = { billNo: 'PD20200101', checkType: 0, proDate: '2020-01-01', shopId, flag: 1 };
  insert('checkPlan', plan, { unitId, shopId, userId: 101 } as never);
  const pages = await renderPages(
    { Home: null, GoodsIndexScreen, MenuScreen },
    { keepsBeneath: true },
  );
  const todo = { initTabMode: 'CheckPlanFragment', filter: { planState: PlanState.open } };
  act(() => pages.current?.navigate('GoodsIndexScreen', todo));
  await screen.findByText(plan.billNo);
  const [title] = screen.getAllByText(t('checkPlans'));
  fireEvent.click(title);
  fireEvent.click(await screen.findByText(t('goodsList')));
  const styles = records('dres_style', { flag: 1 }, { unitId, shopId } as never);
  const names = new Set(styles.map(({ name }) => name));
  expect(await screen.findAllByText((text) => names.has(text))).toBeTruthy();
  // A sum that the server doesn't tell isn't one that is hidden.
  expect([
    screen.queryAllByText('***').length,
    screen.queryByText(t('stockCost')) !== null,
  ]).toEqual([0, true]);
});

test('goods that a batch has deleted leave the list, also where its page is gone', async () => {
  vi.restoreAllMocks();
  await renderPages({ GoodsIndexScreen });
  const { unitId, shopId } = stores.commonStore;
  const session = { unitId, shopId, userId: 101 } as never;
  const ids = new Map(
    records('dres_style', { flag: 1 }, session).map(({ code, id }) => [code, id]),
  );
  const [{ textContent }] = await screen.findAllByText((text) => ids.has(text));
  const code = String(textContent);
  update('dres_style', Number(ids.get(code)), { flag: -1 }, session);
  asyncTaskNotifier.triggerMsg({ jobType: 'batchDeleteSpu' });
  await waitFor(() => expect(screen.queryByText(code)).toBeNull());
});

test('stock is told in the unit of its goods', async () => {
  vi.restoreAllMocks();
  const { unitId, shopId } = stores.commonStore;
  const session = { unitId, shopId, userId: 101 } as never;
  const units = records('sc_dict', { typeId: DictType.unit }, session);
  const pair = units.find(({ codeName }) => codeName === '双');
  const [{ id }] = records('dres_style', { flag: 1 }, session);
  update('dres_style', id, { unit: pair?.codeValue }, session);
  await renderPages({ GoodsIndexScreen });
  expect(await screen.findByText(/^-?[\d.]+双$/)).toBeTruthy();
});

test('who holds goods begins to tick, and these are ticked once the finger is gone', async () => {
  vi.restoreAllMocks();
  await renderPages({ GoodsIndexScreen });
  const [name] = await screen.findAllByRole('button', { name: / JX\d+$/ });
  const { ariaLabel } = name;
  fireEvent.mouseDown(name, { buttons: 1 });
  const ticked = await screen.findByRole('checkbox', { name: String(ariaLabel) });
  // After a touch the click goes to what lies there by then.
  fireEvent.pointerUp(ticked);
  fireEvent.click(ticked);
  expect(ticked.ariaChecked).toBe('true');
});

test('without another shop chosen the filter says that the list is about this one', async () => {
  vi.restoreAllMocks();
  const shops = [stores.commonStore.shopId, 12].map((id) => ({ id, name: String(id) }));
  runInAction(() => {
    stores.commonStore.shops = shops as never;
  });
  const SideModalScreen = modalHosts.SideModalScreen.screen as ComponentType<never>;
  await renderPages({ GoodsIndexScreen, SideModalScreen });
  fireEvent.click(await screen.findByRole('button', { name: t('filter') }));
  const shop = await screen.findByRole('button', { name: t('shop') });
  expect(shop.textContent).toContain(t('thisShop'));
});
