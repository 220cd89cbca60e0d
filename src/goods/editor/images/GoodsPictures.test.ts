/*
 * Tests GoodsPictures together with its real upload session; only UploadSvc.uploadFile is
 * replaced. Each call of it leaves an entry in `uploads` under the file's name, by which a test
 * ends that upload or sees whether it was cancelled. Results reach the models only after promises
 * have settled, hence the waitFor around what follows an upload.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../../../components/popup/AppAlert';
import { Toast } from '../../../components/popup/Toast';
import { UploadSvc } from '../../../net/UploadSvc';
import { GoodsPictures } from './GoodsPictures';

interface Upload {
  finish(docId: string): void;
  fail(): void;
  isCancelled(): boolean;
}

/** Uploads that end when the test says so. */
const uploads = new Map<string, Upload>();
const video = { videoId: 'v1', coverPath: 'cover', videoPath: 'film' };

let pictures: GoodsPictures;

beforeEach(() => {
  pictures = new GoodsPictures();
  vi.spyOn(UploadSvc, 'uploadFile').mockImplementation(
    (uri, _isWhole, options) =>
      new Promise((resolve, reject) => {
        // Serves a test that wants a failure as well as the abort signal, so a cancelled upload
        // rejects just as a broken one does.
        const fail = () => reject(new Error('no network'));
        const isCancelled = () => Boolean(options?.cancelHandle?.signal.aborted);
        options?.cancelHandle?.signal.addEventListener('abort', fail);
        uploads.set(uri, { finish: resolve, fail, isCancelled });
      }),
  );
});
afterEach(() => {
  uploads.clear();
  vi.restoreAllMocks();
});

/**
 * The present pieces are passed along, because selectedImagesChanged removes those that the list
 * leaves out.
 */
const pick = (...files: string[]) =>
  pictures.selectedImagesChanged([...pictures.imageOrVideo, ...files]);
const docIds = () => pictures.photos.map(({ docId }) => docId);

test('pictures are stored three at a time, and each gets its own id whatever the order', async () => {
  pick('a', 'b', 'c', 'd');
  // The first three start within the call itself, so nothing has to be awaited here.
  expect([...uploads.keys()]).toEqual(['a', 'b', 'c']);
  uploads.get('c')?.finish('3');
  // The end of "c" frees a place, and "d" takes it.
  await vi.waitFor(() => expect(uploads.has('d')).toBe(true));
  for (const [file, docId] of [
    ['d', '4'],
    ['a', '1'],
    ['b', '2'],
  ]) {
    uploads.get(file)?.finish(docId);
  }
  // The ids follow the order of picking, though they arrived as 3, 4, 1, 2.
  await vi.waitFor(() => expect(docIds()).toEqual(['1', '2', '3', '4']));
  expect(pictures.form.docId).toBe('1,2,3,4');
});

test('a save waits for a picture that is under way, and offers to send a failed one again', async () => {
  const toast = vi.spyOn(Toast, 'show').mockReturnValue(undefined as never);
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined as never);
  pick('a');
  expect(pictures.ensureGoodsImageUploadReady()).toBe(false);
  expect(toast).toHaveBeenCalledOnce();
  uploads.get('a')?.fail();
  await vi.waitFor(() => expect(pictures.failedPictures).toHaveLength(1));
  expect(pictures.ensureGoodsImageUploadReady()).toBe(false);
  // The third argument of the alert holds its buttons, and the second of these sends the picture
  // again.
  alert.mock.calls[0][2]?.[1].onPress?.();
  // The new attempt has replaced the entry for "a", so this ends the second upload and not the
  // failed one.
  uploads.get('a')?.finish('1');
  await vi.waitFor(() => expect(pictures.ensureGoodsImageUploadReady()).toBe(true));
});

test('a removed picture keeps nothing from being saved, though its upload fails later', async () => {
  pick('a', 'b');
  uploads.get('b')?.finish('2');
  pictures.removeImageOrVideo(pictures.photos[0]);
  expect(uploads.get('a')?.isCancelled()).toBe(true);
  // The abort makes "a" fail, but its model is no longer in the list, so only the stored "b"
  // counts.
  await vi.waitFor(() => expect(pictures.ensureGoodsImageUploadReady()).toBe(true));
  expect(docIds()).toEqual(['2']);
});

test('leaving the page ends what is under way and what waits', async () => {
  pick('a', 'b', 'c', 'd');
  pictures.disposeGoodsImageUploads();
  // The three running uploads fail through their signal; "d" was only waiting, so it gets no error
  // and is never sent.
  await vi.waitFor(() => expect(pictures.failedPictures).toHaveLength(3));
  expect(uploads.has('d')).toBe(false);
});

test('goods have nine pictures and one video at most', () => {
  // Ignored for want of a cover, so the next call still finds no video and is accepted; the third
  // meets "v1" and is ignored too.
  pictures.addVideo({ ...video, coverPath: '' });
  pictures.addVideo(video);
  pictures.addVideo({ ...video, videoId: 'v2' });
  pick('1', '2', '3', '4', '5', '6', '7');
  // Seven pictures leave two places, so of these five only "8" and "9" are taken. The video uses
  // up none of the nine.
  pick('8', '9', '10', '11', '12');
  expect(pictures.video?.videoId).toBe('v1');
  expect(pictures.imageOrVideo[0].isVideo).toBe(true);
  expect(pictures.photos.map(({ originalUrl }) => originalUrl).at(-1)).toBe('9');
});

test('one picture in place of another is a change, another order is none', () => {
  pictures.load({ docId: '1,2', videoId: 'v1', videoUrl: 'film', coverUrl: 'cover' });
  // Loading puts the video in front of the pictures, whatever the order of the fields.
  const [film, first, second] = pictures.imageOrVideo;
  expect(pictures.docHasChanged).toBe(false);
  pictures.setOrder([film, second, first]);
  expect([pictures.docHasChanged, pictures.form.docId]).toEqual([false, '2,1']);
  // Leaves out `first` and adds a file, so the number of pieces stays at three. The change is seen
  // because the new picture has no id among those that were loaded.
  pictures.selectedImagesChanged([film, second, 'new']);
  expect([pictures.docHasChanged, pictures.photos.length]).toEqual([true, 2]);
  expect(pictures.photos.includes(first)).toBe(false);
});
