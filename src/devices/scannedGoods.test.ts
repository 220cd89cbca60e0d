// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import type { Form } from '../../server/core/people/session';
import { ask, openTestShop } from '../bill/testShop';
import { ActionSheet } from '../components/popup/ActionSheet';
import { variantText } from '../core/texts/variantText';
import { DbSyncCore } from '../db/DbSyncCore';
import { findScannedGoods } from './findScannedGoods';
import { scannedGoods } from './scannedGoods';

test('goods are found that are scanned before the shop’s data have come to the device', async () => {
  await openTestShop();
  const [{ barcode }] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  // With the tables emptied the first search finds nothing, and `find` has to load the goods and
  // search again.
  await DbSyncCore.clearData();
  expect(await scannedGoods.find(barcode)).toMatchObject({
    barcode,
    colorName: expect.any(String),
  });
  // By now the goods are there, so a code without a match ends in `undefined` and not in an error.
  expect(await scannedGoods.find('unknown')).toBeUndefined();
});

test('a scanned style number asks for the colour and size', async () => {
  const goods = ask('vx-syncdata', { table: 'dres_style', pageSize: 0 }).rows;
  // More than one colour means at least two variants; a style with a single one would be returned
  // without asking.
  const many = goods.find(
    ({ colorIds, flag }: Form) => flag === 1 && String(colorIds).includes(','),
  );
  const choose = vi.spyOn(ActionSheet, 'showActionSheetWithOptions');
  // Picks the second option, so a result that merely took the first variant would fail the
  // comparison below.
  choose.mockImplementationOnce((_options, onClick) => onClick(1));
  const found = await findScannedGoods(many.code);
  expect(found).toMatchObject({ tenantSpuId: many.id, colorName: expect.any(String) });
  const [{ options }] = choose.mock.calls[0];
  expect(options[1]).toBe(variantText(found?.colorName, found?.sizeName));
  // Whoever scanned it by mistake hears nothing more.
  choose.mockImplementationOnce((_options, _choose, onCancel) => onCancel?.());
  // Cancelling rejects with an empty message, which tells it apart from a code that wasn't found.
  await expect(findScannedGoods(many.code)).rejects.toThrow(/^$/);
});
