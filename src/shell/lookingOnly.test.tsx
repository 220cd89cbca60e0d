// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { runInAction } from 'mobx';
import type { ReactNode } from 'react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { call } from '../../server/call';
import { records, update } from '../../server/core/records/record';
import { BillHistoryScreen } from '../bill/history/BillHistoryScreen';
import { openTestShopAs } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { Features } from '../core/rights/Features';
import { RightsSvc } from '../core/rights/RightsSvc';
import { stores } from '../core/stores';
import { GoodsIndexScreen } from '../goods/list/GoodsIndexScreen';
import { TodoListScreen } from '../home/todo/TodoListScreen';
import { MenuScreen } from '../navigation/MenuScreen';
import { measurePages } from '../navigation/measurePages';
import { renderPages } from '../navigation/renderPages';
import { NetClient } from '../net/NetClient';
import { ApplyGoodsDetailsScreen } from '../stock/requisition/ApplyGoodsDetailsScreen';
import { TransfersDetailsScreen } from '../stock/shopBills/TransfersDetailsScreen';
import { businessStores } from './businessStores';

interface Row {
  children: ReactNode;
  rightActions?: { text: string; onPress: () => void }[];
  disabled?: boolean;
}

// What a swipe uncovers is there at once.
vi.mock('../components/list/SwipeRow', () => ({
  // The actions become plain buttons beside the row, so the search for buttons finds them without
  // a gesture. A disabled row shows none, as its swipe would uncover none.
  SwipeRow: ({ children, rightActions = [], disabled }: Row) => (
    <>
      {children}
      {(disabled ? [] : rightActions).map(({ text, onPress }) => (
        <button type="button" key={text} onClick={onPress}>
          {text}
        </button>
      ))}
    </>
  ),
}));
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

/**
 * Pages whose own buttons are pressed, together with the two detail pages that their rows may lead
 * to. A page that isn't listed can't be reached from here.
 */
const PAGES = {
  Home: null,
  GoodsIndexScreen,
  BillHistoryScreen,
  TodoListScreen,
  MenuScreen,
  TransfersDetailsScreen,
  ApplyGoodsDetailsScreen,
};
/**
 * A message that contains this word, which means permission, counts as a refusal.
 */
const REFUSAL = '权限';

const told: string[] = [];
/**
 * Requests under way: the adapter counts them up and down, and settle waits for zero.
 */
let requests = 0;

// Two presses within a second are one.
const { now } = performance;
let waited = 0;
// The real function was taken off its object above, so it needs performance handed back as this.
// The spy stays for the whole file, as nothing here restores it.
vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + waited);

beforeAll(async () => {
  measurePages();
  // Most buttons lead to pages that aren't there.
  vi.spyOn(console, 'error').mockReturnValue();
  // Toasts and alerts go into the same list, so a refusal is noticed whichever way it is told.
  // void drops the new length that push returns.
  vi.spyOn(Toast, 'show').mockImplementation((text) => void told.push(String(text)));
  vi.spyOn(AppAlert, 'alert').mockImplementation((_title, text, buttons) => {
    told.push(String(text));
    // The last button is pressed at once, so that a refusal that comes only after a question was
    // answered is heard too.
    buttons?.at(-1)?.onPress?.();
  });
  await openTestShopAs('13800000002');
  Object.assign(stores, businessStores);
  NetClient.setRequestConfig({
    async adapter(config) {
      requests += 1;
      // One turn of the event loop passes before the answer, so that settle can see the request
      // under way. The count goes down before call runs, so an error thrown there can't leave
      // settle waiting for ever.
      await new Promise(setImmediate);
      requests -= 1;
      const form = Object.fromEntries(new URLSearchParams(String(config.data)));
      // Going through JSON gives the page a copy, so it can't change the server's records by
      // changing its answer. A form without an apiKey gets an empty object.
      const data = JSON.parse(JSON.stringify(form.apiKey ? call(form, 'http://shop.test') : {}));
      return data;
    },
  });
});
afterEach(cleanup);

/** From now on the position allows this and nothing else. */
async function allowOnly(right: string) {
  // The right is changed in the server's role first and then fetched the way the program does it,
  // so server and pages go by the same list. This has to happen before a page is opened.
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId } as never;
  const [role] = records('role', { code: 'manager' }, session);
  update('role', role.id, { funcs: [{ id: right }] }, session);
  const { data } = await RightsSvc.features({ productType: 8, termCap: 12 });
  runInAction(() => {
    stores.commonStore.features = data.rows ?? [];
  });
}

/** Until all that was asked for is there and drawn. */
const settle = () =>
  act(async () => {
    // It ends after a row of quiet turns, because an answer may set off another request. With
    // nothing under way that is three turns. A busy turn sets idle to 0 and the loop makes it 1,
    // so two quiet turns must still follow.
    for (let idle = 0; idle < 3; idle += 1) {
      await new Promise(setImmediate);
      if (requests) idle = 0;
    }
  });

/**
 * Each call takes the old page down and mounts a new one, so buttons from an earlier call are no
 * longer on the screen. getAllByRole throws if the page has no button at all.
 */
async function open(page: string, params?: object) {
  cleanup();
  const pages = await renderPages(PAGES, { keepsBeneath: true });
  act(() => pages.current?.navigate(page, params));
  await settle();
  return screen.getAllByRole('button');
}

const { check, transferOut, transferIn, apply, purchase, goods } = Features;

// The last value is the least number of buttons a page must show. It guards against a page that
// stayed empty and would pass for lack of anything to press.
test.each<[string, string, string, object?, number?]>([
  ['stock checks', check.query, 'GoodsIndexScreen', { initTabMode: 'CheckPlanFragment' }],
  ['what was counted', check.query, 'GoodsIndexScreen', { initTabMode: 'CheckBillsFragment' }],
  ['the goods', goods.query, 'GoodsIndexScreen'],
  ['goods that were sent', transferOut.query, 'GoodsIndexScreen'],
  ['goods that come in', transferIn.query, 'GoodsIndexScreen'],
  ['own requisitions', apply.check, 'GoodsIndexScreen'],
  ['purchases', purchase.query, 'BillHistoryScreen', { billType: 'purchase' }],
  // Nothing calls him that he couldn't do: there is only the way back.
  ['what waits', transferIn.query, 'TodoListScreen', undefined, 1],
])(
  'who may only look at %s is offered nothing that he may not do',
  async (_what, right, page, params, least = 2) => {
    await allowOnly(right);
    const refused: string[] = [];
    told.length = 0;
    let buttons = await open(page, params);
    expect(buttons.length).toBeGreaterThanOrEqual(least);
    // Opening the page must not bring up a refusal either, before anything is pressed.
    expect(told.filter((text) => text.includes(REFUSAL))).toEqual([]);
    // Hints that were read are gone the next time.
    for (let index = 0; index < buttons.length; index += 1) {
      // Emptied after the page was opened, so that what is heard next belongs to this press.
      told.length = 0;
      waited += 2000;
      fireEvent.click(buttons[index]);
      await settle();
      if (told.some((text) => text.includes(REFUSAL))) {
        // The labels are collected instead of stopping at the first, so one run names every
        // refused button it met.
        refused.push(buttons[index].textContent ?? '');
      }
      buttons = await open(page, params);
    }
    expect(refused).toEqual([]);
  },
);
