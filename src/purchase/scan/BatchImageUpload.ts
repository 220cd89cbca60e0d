import { makeAutoObservable, runInAction } from 'mobx';
import { newHashKey } from '../../core/saving/newHashKey';
import { UploadSvc } from '../../net/UploadSvc';

export interface BatchPhotoAsset {
  id: string;
  uri: string;
  width: number;
  height: number;
}

/** A photo that was chosen for a style. */
export interface ChosenPhoto {
  key: string;
  spuOrigId: string;
  asset: BatchPhotoAsset;
  status: 'pending' | 'uploading' | 'success' | 'failed';
  docId?: string;
}

/** The pictures that a style keeps, before those that are on their way. */
export interface PictureTarget {
  spuOrigId: string;
  docIds: string[];
}

export interface UnfinishedUpload {
  items: ChosenPhoto[];
  kept: Map<string, string[]>;
}

type SaveBatch = (saved: { spuOrigId: string; docIds: string[] }[]) => void;

const AT_ONCE = 3;

/** Sends pictures for many styles while the user goes on; each style gets its own when all are there. */
export class BatchImageUpload {
  items: ChosenPhoto[] = [];
  private kept = new Map<string, string[]>();
  private sending = 0;

  constructor(private readonly saveBatch: SaveBatch) {
    makeAutoObservable<BatchImageUpload, 'saveBatch' | 'kept' | 'sending'>(this, {
      saveBatch: false,
      kept: false,
      sending: false,
    });
  }

  private count(...statuses: ChosenPhoto['status'][]) {
    return this.items.filter(({ status }) => statuses.includes(status)).length;
  }

  get total() {
    return this.items.length;
  }

  get success() {
    return this.count('success');
  }

  get failed() {
    return this.count('failed');
  }

  get running() {
    return this.count('pending', 'uploading') > 0;
  }

  /** Pictures that are on their way, or didn't arrive, hold the bill up. */
  get hasUnfinished() {
    return this.items.some(({ status }) => status !== 'success');
  }

  isSpuLocked(id: string) {
    return this.items.some(({ spuOrigId, status }) => spuOrigId === id && status !== 'success');
  }

  /** The pictures that a style gets as soon as all of its are there. */
  onWayTo(id: string) {
    return this.isSpuLocked(id) ? this.items.filter(({ spuOrigId }) => spuOrigId === id) : [];
  }

  start(targets: PictureTarget[], chosen: { spuOrigId: string; asset: BatchPhotoAsset }[]) {
    for (const { spuOrigId, docIds } of targets) {
      this.kept.set(spuOrigId, docIds);
      // What arrived earlier is among them, unless it was taken off.
      if (this.isSpuLocked(spuOrigId)) continue;
      this.items = this.items.filter((item) => item.spuOrigId !== spuOrigId);
    }
    this.items.push(
      ...chosen.map((one): ChosenPhoto => ({ ...one, key: newHashKey(), status: 'pending' })),
    );
    // What was only taken off is known at once.
    this.saveReady(targets.map(({ spuOrigId }) => spuOrigId));
    this.go();
  }

  /** What hasn't arrived yet, for whoever comes back to the list. */
  get unfinished(): UnfinishedUpload | undefined {
    return this.hasUnfinished ? { items: this.items, kept: this.kept } : undefined;
  }

  /** Sends what was on its way when the list was closed. */
  resume({ items, kept }: UnfinishedUpload) {
    this.kept = kept;
    this.items = items.map((item) =>
      item.status === 'success' ? item : { ...item, status: 'pending' },
    );
    this.go();
  }

  retry() {
    for (const item of this.items) if (item.status === 'failed') item.status = 'pending';
    this.go();
  }

  /** Goes on without the pictures that didn't arrive. */
  dropFailed() {
    const left = new Set(
      this.items.filter(({ status }) => status === 'failed').map((i) => i.spuOrigId),
    );
    this.items = this.items.filter(({ status }) => status !== 'failed');
    this.saveReady([...left]);
  }

  private go() {
    while (this.sending < AT_ONCE) {
      const next = this.items.find(({ status }) => status === 'pending');
      if (!next) return;
      next.status = 'uploading';
      this.sending += 1;
      this.send(next);
    }
  }

  private async send(item: ChosenPhoto) {
    const docId = await UploadSvc.uploadPicture(item.asset.uri).catch(() => '');
    runInAction(() => {
      this.sending -= 1;
      Object.assign(item, { status: docId ? 'success' : 'failed', docId });
      this.saveReady([item.spuOrigId]);
      this.go();
    });
  }

  /** Styles of which nothing is on its way any more get their pictures, in the order of choice. */
  private saveReady(ids: string[]) {
    const ready = ids.filter((id) => !this.isSpuLocked(id));
    if (!ready.length) return;
    this.saveBatch(
      ready.map((spuOrigId) => ({
        spuOrigId,
        docIds: [
          ...(this.kept.get(spuOrigId) ?? []),
          ...this.items.flatMap((item) =>
            item.spuOrigId === spuOrigId && item.docId ? [item.docId] : [],
          ),
        ],
      })),
    );
    // From now on they are among the pictures that the style has.
    this.items = this.items.filter(
      ({ spuOrigId, status }) => this.running || status !== 'success' || !ready.includes(spuOrigId),
    );
  }
}
