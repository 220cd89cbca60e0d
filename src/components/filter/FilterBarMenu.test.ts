/*
 * Drives the filter bar's menu with fake views, a fake pane and a spied navigation; nothing is
 * rendered. Before each test a new menu gets a bar, and `start` then gives it an owner, mounts it
 * and binds the host. Measurements answer asynchronously, so tests wait in `settle` before they
 * read the area or finish a choice. The tables at the end check the area calculation and the date
 * label directly, without opening a menu.
 */
import { runInAction } from 'mobx';
import type { View } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { dropDownRect, FilterBarMenu, windowHost } from './FilterBarMenu';
import { FilterBarModel } from './FilterBarModel';

/**
 * Answers a measurement at once with x, y, width and height, in that order; the cast stands in for
 * the rest of a real view.
 */
const viewAt = (...frame: number[]) =>
  ({ measureInWindow: (done: (...at: number[]) => void) => done(...frame) }) as unknown as View;
/**
 * A timer fires only after pending promise callbacks, so the measurements awaited in `reconcile`
 * have come through by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 5));

/**
 * Fields that are not given keep the model's defaults, such as type 'one' and no selected key.
 */
function item(fields: Partial<FilterBarModel>) {
  const model = new FilterBarModel();
  runInAction(() => Object.assign(model, fields));
  return model;
}

function createPane() {
  // The host reads this object anew at each call, so a test changes it in place and then
  // publishes.
  const pane = { isInFront: true, isRetired: false, revision: 1, frame: [500, 0, 400, 700] };
  let publish = () => {};
  const host = {
    canMeasure: () => pane.isInFront,
    valid: () => true,
    isRetired: () => pane.isRetired,
    read: () => ({
      pane: {
        paneViewport: { ref: { current: view }, getRevision: () => pane.revision },
      },
      window: { width: 900, height: 800 },
    }),
    subscribe(listener: () => void) {
      publish = listener;
      return () => {};
    },
  };
  const view = {
    measureInWindow: (done: (...at: number[]) => void) => done(...pane.frame),
  } as unknown as View;
  // Wrapped so that `publish` is looked up when called: the listener arrives only with
  // `subscribe`, and handing out the variable itself would give the empty function.
  return { pane, host, publish: () => publish() };
}

let menu: FilterBarMenu;
const onUpdate = vi.fn();
const shop = () => item({ key: 'shopId', displayName: 'all' });

beforeEach(() => {
  menu = new FilterBarMenu();
  menu.bar = viewAt(0, 92, 390, 44);
  // The spy is shared by all tests, and its calls would otherwise add up across them.
  onUpdate.mockClear();
});

function start(host: Parameters<FilterBarMenu['bindHost']>[0], navigation?: { navigate(): void }) {
  // The owner comes first, because `show` opens nothing unless its host is the owner's.
  menu.owner = { host, navigation, onUpdateFilterParam: onUpdate };
  menu.mount();
  menu.bindHost(host);
}

test('a choice is written and told; a second tap or another screen closes without a word', async () => {
  start(windowHost);
  const model = shop();
  menu.show(model);
  await settle();
  // The top is 92 + 44 = 136. Without a pane, x and width are the bar's own; the bottom depends on
  // the window and is left out.
  expect(menu.opening?.rect).toMatchObject({ x: 0, width: 390, top: 136 });
  expect(model.isActiveItem).toBe(true);
  menu.finish(menu.opening as never, () => {
    model.currentSelectedKey = '2';
  });
  expect(onUpdate).toHaveBeenCalledExactlyOnceWith(model);
  expect([model.currentSelectedKey, model.isActiveItem]).toEqual(['2', false]);

  menu.show(model);
  // The same key again counts as a second tap, which hides the drop-down and opens no new one.
  menu.show(model);
  expect([menu.opening, model.isActiveItem]).toEqual([undefined, false]);
  menu.show(model);
  EventBus.emit(EventTypes.HIDE_FILTER_BAR);
  // The one call is still that of the first choice.
  expect([menu.opening, model.isActiveItem, onUpdate.mock.calls.length]).toEqual([
    undefined,
    false,
    1,
  ]);
});

test.each([
  [
    'classes',
    [
      { id: 3, title: '上装' },
      { id: 5, title: '下装' },
    ],
    '3,5',
    '上装,下装',
  ],
  ['all classes', [{ id: -1, title: '' }], '', '全部分类'],
  ['nothing', [], '', '全部分类'],
])('the class selector answers %s', async (_what, classes, key, name) => {
  const navigate = vi.fn();
  start(windowHost, { navigate });
  // Key, type and `enableMulti` together make this item open the class screen instead of a
  // drop-down.
  const model = item({ key: 'class', type: 'mutil', enableMulti: true, currentSelectedKey: '7,8' });
  menu.show(model);
  const [route, params] = navigate.mock.calls[0];
  expect([route, params.defaultSelectIds]).toEqual(['ClassSelectonScreen', [7, 8]]);
  // The class selector does not listen to this event, so its opening survives and the choice below
  // is still taken.
  EventBus.emit(EventTypes.HIDE_FILTER_BAR);
  // The choice is written only after `interactions.after`, hence the wait that follows.
  params.onMultiSel(classes);
  await settle();
  // An id of -1 becomes an empty key and an empty title the name for all classes; an empty list is
  // treated as one such entry.
  expect([model.currentSelectedKey, model.displayName]).toEqual([key, name]);
  expect(onUpdate).toHaveBeenCalledExactlyOnceWith(model);
});

test('a drop-down waits while its pane is left, and follows it', async () => {
  const { pane, host, publish } = createPane();
  start(host);
  const model = shop();
  menu.show(model);
  await settle();
  const opening = menu.opening as NonNullable<typeof menu.opening>;
  expect(menu.isInteractive(opening)).toBe(true);

  // Leaving raises the measuring epoch and clears the signature, so the drop-down stays open but
  // refuses the late choice.
  pane.isInFront = false;
  publish();
  menu.finish(opening, () => {
    model.currentSelectedKey = 'late';
  });
  expect([menu.isInteractive(opening), model.currentSelectedKey]).toEqual([false, undefined]);

  Object.assign(pane, { isInFront: true, revision: 2, frame: [100, 0, 300, 600] });
  publish();
  await settle();
  expect(menu.isInteractive(opening)).toBe(true);
  // The bar spans 0 to 390 and the pane 100 to 400: the width is cut to 300, x is pushed to 100,
  // and the pane's end at 600 comes before the window's at 800.
  expect(opening.rect).toEqual({ x: 100, width: 300, top: 136, bottom: 600 });

  pane.isRetired = true;
  publish();
  expect([menu.opening, onUpdate.mock.calls.length]).toEqual([undefined, 0]);
});

/**
 * Its lower edge, 50 + 44 = 94, is the top in every row of the table. In the last row x is 100 +
 * 400 - 100 = 400, as a bar from 450 would pass the pane's right edge at 500.
 */
const bar = { x: 0, y: 50, width: 500, height: 44 };
const pane = { x: 100, y: 0, width: 400, height: 600 };

test.each([
  ['the window', dropDownRect(bar, undefined, 800), { x: 0, width: 500, top: 94, bottom: 800 }],
  ['the pane', dropDownRect(bar, pane, 800), { x: 100, width: 400, top: 94, bottom: 600 }],
  [
    'the whole pane',
    dropDownRect({ ...bar, x: 200, width: 100 }, pane, 800, 'pane'),
    { x: 100, width: 400, top: 94, bottom: 600 },
  ],
  [
    'a narrow bar',
    dropDownRect({ ...bar, x: 450, width: 100 }, pane, 500),
    { x: 400, width: 100, top: 94, bottom: 500 },
  ],
])('the area within %s', (_where, rect, expected) => {
  expect(rect).toEqual(expected);
});

test.each([
  ['no range', undefined, '全部时间'],
  ['one day', ['2026-05-06', '2026-05-06'], '2026-05-06 星期三'],
  ['a span', ['2026-05-01', '2026-05-06'], { startStr: '2026-05-01', endStr: '2026-05-06' }],
])('the label of %s', (_what, days, expected) => {
  // Without days both ends are undefined, and the model then gets no range at all.
  const [start, end] = (days ?? []).map((dateString) => ({ dateString }));
  const model = item({ type: 'date', currentSelectedDateRange: days && { start, end } });
  expect(model.dateDisplayName()).toEqual(expected);
});
