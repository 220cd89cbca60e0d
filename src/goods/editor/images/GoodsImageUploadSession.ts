/*
 * Takes pictures from a queue and uploads at most three at once. The result is written to the
 * model itself, as docId or uploadError, and the end of one upload starts the next.
 */
import { runInAction } from 'mobx';
import { UploadSvc } from '../../../net/UploadSvc';
import type { ImageOrVideoModel } from './ImageOrVideoModel';

const AT_ONCE = 3;

/** Stores picked pictures in the background, a few at a time. */
export class GoodsImageUploadSession {
  private waiting: ImageOrVideoModel[] = [];
  private readonly running = new Map<ImageOrVideoModel, AbortController>();

  enqueue(pictures: ImageOrVideoModel[]) {
    this.waiting.push(...pictures);
    this.startNext();
  }

  cancel(picture: ImageOrVideoModel) {
    this.waiting = this.waiting.filter((other) => other !== picture);
    // The signal alone doesn't free the place; that happens when the upload has settled.
    this.running.get(picture)?.abort();
  }

  cancelAll() {
    // If pictures were left waiting, the end of each aborted upload would start another.
    this.waiting = [];
    for (const upload of this.running.values()) upload.abort();
  }

  private startNext() {
    while (this.running.size < AT_ONCE && this.waiting.length) {
      this.upload(this.waiting.shift() as ImageOrVideoModel);
    }
  }

  private async upload(picture: ImageOrVideoModel) {
    const cancelHandle = new AbortController();
    // Entered before the first await, so that the loop in startNext already counts it.
    this.running.set(picture, cancelHandle);
    try {
      const docId = await UploadSvc.uploadFile(picture.originalUrl, true, { cancelHandle });
      if (!docId) throw new Error('The server gave the picture no id');
      runInAction(() => {
        picture.docId = docId;
      });
    } catch (error) {
      runInAction(() => {
        picture.uploadError = error as Error;
      });
    } finally {
      this.running.delete(picture);
      this.startNext();
    }
  }
}
