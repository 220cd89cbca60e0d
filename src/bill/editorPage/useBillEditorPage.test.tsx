// @vitest-environment jsdom
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { beforeAll, expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { GoodsSvc } from '../../db/GoodsSvc';
import { renderPages } from '../../navigation/renderPages';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { SaleEditorSession } from '../sale/screen/SaleEditorSession';
import { openTestShop } from '../testShop';
import { useBillEditorPage } from './useBillEditorPage';

let store: SaleEditorStore;
let editor: SaleEditorSession;
let draw: () => void;
let isBroken = false;
let pages: Awaited<ReturnType<typeof renderPages>>;

const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();

async function answer(text: string) {
  await waitFor(() => expect(alert).toHaveBeenCalled());
  const button = alert.mock.lastCall?.[2]?.find((one) => one.text === text);
  alert.mockClear();
  await act(async () => button?.onPress?.());
}

function Editor(props: ScreenProps) {
  const { navigation, route } = props;
  [editor] = useState(() => new SaleEditorSession(navigation, route));
  useBillEditorPage(editor, props);
  const [, setDrawn] = useState(0);
  draw = () => setDrawn(Math.random());
  if (isBroken) throw new Error('x is not y');
  return null;
}

const isReady = () => waitFor(() => expect(editor.isReady).toBe(true));

beforeAll(async () => {
  store = await openTestShop();
  pages = await renderPages({ Home: null, SaleBillEditor: Editor });
  act(() => pages.navigate('SaleBillEditor'));
  await isReady();
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await act(async () => store.addDetailItem(goods, 3));
});

test('a sale whose page can’t be drawn waits; one that was left is gone', async () => {
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  isBroken = true;
  act(() => draw());
  expect(screen.getByText(/x is not y/)).toBeTruthy();
  expect(store.details.size).toBe(0);
  isBroken = false;
  fireEvent.click(screen.getByRole('button', { name: '重新加载' }));
  await answer('继续');
  await isReady();
  expect(store.totalNum).toBe(3);

  act(() => pages.goBack());
  await answer('离开');
  await waitFor(() => expect(pages.getCurrentRouteName()).toBe('Home'));
  act(() => pages.navigate('SaleBillEditor'));
  await isReady();
  expect(store.totalNum).toBe(0);
});
