import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../core/loading/NewestRequest';
import type { Sticker, StickerFigure } from './Sticker';
import { StickerSvc } from './StickerSvc';
import { isKnownType } from './stickerFunctions';
import type { StickerOperations } from './stickerOperations';

/** One sticker: what it offers, and how often that was used. */
export class PasterDetailStore {
  sticker?: Sticker = undefined;
  figures: StickerFigure[] = [];
  private readonly reads = new NewestRequest();
  private readonly figureReads = new NewestRequest();

  constructor(
    readonly code: string,
    private readonly operations: StickerOperations = StickerSvc,
  ) {
    makeAutoObservable<PasterDetailStore, 'operations'>(
      this,
      { code: false, operations: false, sticker: observableRef, figures: observableRef },
      { autoBind: true },
    );
  }

  /** Those that this version knows. */
  get funcs() {
    return (this.sticker?.funcs ?? []).filter(({ type }) => isKnownType(type));
  }

  load() {
    return this.reads.apply(this.operations.get(this.code), (sticker) => {
      this.sticker = sticker;
    });
  }

  loadFigures() {
    return this.figureReads.apply(this.operations.figures(this.code), (figures) => {
      this.figures = figures;
    });
  }
}
