/*
 * Follows descriptions through GoodsPreviewStore from reading to saving, against a local test shop
 * in which only the reading of texts is replaced.
 */
import '../../core/saving/watchChanges';
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { GoodsApi } from '../GoodsApi';
import { GoodsPreviewStore } from './GoodsPreviewStore';

test('texts are read in lines, corrected, and given to one goods or to all', async () => {
  await openTestShop();
  const store = new GoodsPreviewStore();
  // The local server has no text service, and says so.
  await expect(store.genAiIntelligentDesc('1')).rejects.toThrow('文案生成服务');

  const { data } = await GoodsApi.loadGoods({ jsonParam: { flag: 1 } });
  const [first, second] = data.rows ?? [];
  // Replaced only after the refusal above has been checked. The ids come from goods that the shop
  // really has, because the later saves reach its server.
  vi.spyOn(GoodsApi, 'getAiDescribe').mockResolvedValue({
    data: {
      rows: [
        { id: first.id, imgTxt: '亚麻衬衫\n透气' },
        { id: second.id, imgTxt: '一行' },
      ],
    },
  } as never);
  // A bare spy still calls the real operation, so only the one save that is rejected below fails.
  const save = vi.spyOn(GoodsApi, 'saveAiIntelligentDesc');
  await store.genAiIntelligentDesc([first.id, second.id].join());
  const [shirt, other] = store.dataSource;
  expect([shirt.textLines, other.textLines]).toEqual([['亚麻衬衫', '透气'], ['一行']]);

  store.edit(shirt);
  store.type(shirt, '亚麻衬衫\n透气\n好打理');
  store.dealDataSource();
  // Typing alone leaves `textLines` as they were; dealDataSource splits the new text into three
  // lines and ends the edit. The entry still counts as changed, since nothing was sent.
  expect(shirt).toMatchObject({ edit: false, textLines: ['亚麻衬衫', '透气', '好打理'] });
  expect(store.hasChanges).toBe(true);
  save.mockRejectedValueOnce(new Error('没有网络'));
  await expect(store.saveAiIntelligentDesc(shirt)).rejects.toThrow('没有网络');
  expect(store.hasChanges).toBe(true);
  await store.saveAiIntelligentDesc(shirt);
  expect(store.hasChanges).toBe(false);
  expect(save).toHaveBeenLastCalledWith({
    jsonParam: [{ id: first.id, imgTxt: '亚麻衬衫\n透气\n好打理' }],
  });
  // Without an entry both are sent, the untouched one included; the two empty objects check just
  // the number.
  await store.saveAiIntelligentDesc();
  expect(save.mock.lastCall?.[0]).toMatchObject({ jsonParam: [{}, {}] });
});
