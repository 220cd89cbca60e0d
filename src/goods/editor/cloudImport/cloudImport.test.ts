import { beforeAll, expect, test } from 'vitest';
import { openTestShop } from '../../../bill/testShop';
import { GoodsEditStore } from '../GoodsEditStore';
import { GoodsEditCloudImportStore } from './GoodsEditCloudImportStore';

beforeAll(() => openTestShop());

test('a national barcode fills the editor of new goods', async () => {
  const found = new GoodsEditCloudImportStore('6901234567892');
  await found.load();
  expect(found.parseResult.name).toBe('纯棉圆领短袖T恤');
  const editor = new GoodsEditStore({ type: 'add' });
  await editor.load();
  await editor.addWithGbCode((await found.importGoods()).data);
  expect(editor.getPropertyFormValue('name')).toBe('纯棉圆领短袖T恤');
  expect(editor.getPropertyFormValue('gbCode')).toBe('6901234567892');
  expect([...editor.barCodes.values()].map(({ barcode }) => barcode)).toEqual(['6901234567892']);
});

test('an unknown one says so', async () => {
  await expect(new GoodsEditCloudImportStore('1').load()).rejects.toThrow('没有此条码');
});
