import { encode } from 'jpeg-js';
import { beforeAll, expect, test, vi } from 'vitest';
import { savePicture, takePicture } from '../../../server/core/documents/pictures';
import { UploadSvc } from '../../net/UploadSvc';
import { openTestShop } from '../testShop';
import { AddGoodsByImageStore } from './AddGoodsByImageStore';
import { getDuoCameraLayout, getInlinePreviewWidth } from './photoLayout';

const SIDE = 40;

/** A piece of clothing in one colour before a white wall. */
function photoOf(color: [number, number, number]) {
  const data = Buffer.alloc(SIDE * SIDE * 4, 255);
  for (let place = 0; place < SIDE * SIDE; place += 1) {
    const [x, y] = [place % SIDE, Math.floor(place / SIDE)];
    const isWall = [x, y].some((at) => at < SIDE / 4 || at >= (SIDE * 3) / 4);
    if (!isWall) data.set(color, place * 4);
  }
  return takePicture('image/jpeg', encode({ data, width: SIDE, height: SIDE }).data);
}

const colorOf = (docId = '') =>
  [0, 2, 4].map((at) => Number.parseInt(docId.slice(-6).slice(at, at + 2), 16));

beforeAll(openTestShop);

test('a photo finds goods of its colour, and of two photos the newer one counts', async () => {
  const store = new AddGoodsByImageStore();
  const upload = vi.spyOn(UploadSvc, 'uploadPicture').mockImplementation(async (photo) => photo);
  await store.search(await photoOf([180, 30, 40]));
  expect(store.dataSource.length).toBeGreaterThan(0);
  for (const { localGoodsItem } of store.dataSource) {
    const [red, green, blue] = colorOf(localGoodsItem.docId);
    expect(red).toBeGreaterThan(Math.max(green, blue));
  }

  let letGo = () => {};
  upload.mockImplementationOnce(async (photo) => {
    await new Promise<void>((resolve) => {
      letGo = resolve;
    });
    return photo;
  });
  const older = store.search(await photoOf([180, 30, 40]));
  expect(await store.search(await photoOf([0, 255, 0]))).toBe(true);
  expect(store.dataSource).toEqual([]);
  letGo();
  expect(await older).toBe(false);
  expect(store.dataSource).toEqual([]);

  await expect(store.search('goods-dress-ff0000')).rejects.toThrow('请上传照片');
  await expect(store.search(savePicture('image/jpeg', new Uint8Array([1, 2, 3])))).rejects.toThrow(
    '重新拍摄',
  );
});

test('the results stand beside the camera where there is room for both', () => {
  expect([1280, 600, -10].map(getInlinePreviewWidth)).toEqual([375, 300, 0]);
  const column = (width: number, height: number) =>
    getDuoCameraLayout({ width, height })?.inlineWidth;
  expect([column(1280, 800), column(640, 480), column(600, 400), column(800, 1280)]).toEqual([
    375, 320, 0, 0,
  ]);
  expect(getDuoCameraLayout({ width: 0, height: 800 })).toBeNull();
  expect(getDuoCameraLayout()).toBeNull();
});
