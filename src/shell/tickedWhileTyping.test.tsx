// @vitest-environment jsdom
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import type { ReactElement } from 'react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { MoveGoodsCell } from '../ai/operations/MoveGoodsCell';
import { MoveGoodsSuggestStore, movesOf } from '../ai/operations/MoveGoodsSuggestStore';
import type { MoveItem } from '../ai/operations/OperationsSvc';
import type { BillFullRecord } from '../bill/details/BillFullRecord';
import { SaleRefundGoodsCell } from '../bill/refund/SaleRefundGoodsCell';
import { SalesBillRefundSomeStore } from '../bill/refund/SalesBillRefundSomeStore';
import { openTestShop } from '../bill/testShop';
import { AskGoodsSuggestCell } from '../chain/askGoods/AskGoodsSuggestCell';
import { AskGoodsSuggestStore } from '../chain/askGoods/AskGoodsSuggestStore';
import type { Proposal } from '../chain/askGoods/replenishmentApi';
import type { Ticked } from '../components/list/Ticked';
import { TickedBar } from '../components/list/TickedBar';
import { t } from '../core/texts/i18n';
import { ReplenishItem } from '../statistics/tags/ReplenishItem';
import { SmartTagPurchaseStore } from '../statistics/tags/SmartTagPurchaseStore';

const SKU = { tenantSpuId: 1, colorId: 1, sizeId: 1, name: 'Beanie' };

/**
 * Draws one cell together with the bar that holds “select all”. Both get the same store's ticks,
 * so typing in the cell can show in the bar at once.
 */
function list<Row>({ ticked }: { ticked: Ticked<Row> }, rows: readonly Row[], cell: ReactElement) {
  return (
    <>
      {cell}
      <TickedBar ticked={ticked} rows={rows} action="" onPress={() => undefined} />
    </>
  );
}

function order() {
  const store = new SmartTagPurchaseStore([{ ...SKU, replenishNum: 1, suppId: 5 }]);
  // The row is taken from the store, not from the literal above, so that cell and bar speak of the
  // same object.
  const [item] = store.dataSource;
  return list(store, [item], <ReplenishItem item={item} store={store} />);
}

/**
 * One item with 9 in stock and one suggested move of 1 piece. The bar counts the moves that
 * movesOf makes of the item, while the cell gets the item itself.
 */
function move() {
  const store = new MoveGoodsSuggestStore();
  const moveSuggestions = [{ shopId: 12, name: 'Harbour', num: 1 }];
  const item = { ...SKU, stockNum: 9, moveSuggestions } as unknown as MoveItem;
  return list(store, movesOf(item), <MoveGoodsCell item={item} store={store} />);
}

function giveBack() {
  const line = { id: 1, num: 9, dresName: 'Beanie' };
  const store = new SalesBillRefundSomeStore({ details: [line] } as unknown as BillFullRecord);
  const [item] = store.validDetails;
  return list(store, [item], <SaleRefundGoodsCell item={item} store={store} />);
}

function askFor() {
  const store = new AskGoodsSuggestStore({} as never);
  const row = { ...SKU, proposalNum: 1 } as unknown as Proposal;
  return list(store, [row], <AskGoodsSuggestCell row={row} store={store} />);
}

beforeAll(() => openTestShop());
afterEach(cleanup);

const lists: [string, () => ReactElement][] = [
  ['is ordered', order],
  ['goes to another shop', move],
  ['comes back', giveBack],
  ['is asked for', askFor],
];

test.each(lists)(
  'who types how much %s sees it ticked, and “select all” so before he taps it',
  (_what, open) => {
    const page = render(open());
    // Looks the checkbox up anew at each call, so it tells the state after the latest change.
    const all = () => page.getByRole('checkbox', { name: t('selectAll') }).ariaChecked;
    const field = page.getByRole('textbox');
    act(() => field.focus());
    // The states are collected while the field still has the focus. An empty field gives 'false',
    // '4' gives 'true', and '43' must leave it 'true' instead of toggling it back.
    const states = ['', '4', '43'].map((value) => {
      fireEvent.change(field, { target: { value } });
      return all();
    });
    expect(states).toEqual(['false', 'true', 'true']);
    // Leaving the field must not undo the tick that typing has set.
    act(() => field.blur());
    expect(all()).toBe('true');
  },
);

test.each(lists)(
  'who typed in the wrong row how much %s, and empties it, has ticked nothing',
  (_what, open) => {
    const page = render(open());
    const field = page.getByRole('textbox');
    act(() => field.focus());
    // Typing '4' sets the tick and emptying the field has to take it away again. The box is read
    // only after the blur, so a number put back on leaving must not tick the row either.
    for (const value of ['4', '']) fireEvent.change(field, { target: { value } });
    act(() => field.blur());
    expect(page.getByRole('checkbox', { name: t('selectAll') }).ariaChecked).toBe('false');
  },
);
