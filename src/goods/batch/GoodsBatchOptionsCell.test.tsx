// @vitest-environment jsdom
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { GoodsBatchOptionsCell } from './GoodsBatchOptionsCell';
import { GoodsBatchOptionsStore } from './GoodsBatchOptionsStore';

test('who changes many prices sees which goods are on offer', async () => {
  await openTestShop();
  const store = new GoodsBatchOptionsStore('batchAdjustPrice');
  const goods = await store.reload().then(() => store.loadAll());
  const shown = [1, 0].flatMap((offer) => goods.find(({ special }) => special === offer) ?? []);
  expect(shown).toHaveLength(2);
  render(shown.map((row) => <GoodsBatchOptionsCell key={row.code} store={store} model={row} />));
  expect(screen.getAllByText('特价')).toHaveLength(1);
});
