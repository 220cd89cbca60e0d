import { makeAutoObservable, runInAction } from 'mobx';
import type { PictureVariants } from '../../components/picture/getUrlFromAllByHeight';
import { GoodsApi } from '../GoodsApi';

/** A description as the server writes and takes it. */
export interface AiDescription {
  id: number | string;
  name?: string;
  code?: string;
  docId?: string;
  vxDocCaptions?: { docId?: PictureVariants };
  /** Its lines are separated by "\n". */
  imgTxt?: string;
}

export interface DescriptionEntry extends AiDescription {
  edit: boolean;
  textLines: string[];
  /** Somebody corrected it, and the goods don't have it yet. */
  isChanged: boolean;
}

const linesOf = ({ imgTxt }: AiDescription) => (imgTxt ?? '').split('\n');

/** The descriptions that were written for some goods, until they are applied. */
export class GoodsPreviewStore {
  dataSource: DescriptionEntry[] = [];
  isLoaded = false;

  constructor() {
    makeAutoObservable(this);
  }

  async genAiIntelligentDesc(spuIds: string) {
    const { data } = await GoodsApi.getAiDescribe({ spuIds });
    runInAction(() => {
      this.dataSource = (data?.rows ?? []).map((row) => ({
        ...row,
        edit: false,
        textLines: linesOf(row),
        isChanged: false,
      }));
      this.isLoaded = true;
    });
  }

  edit(entry: DescriptionEntry) {
    entry.edit = true;
  }

  type(entry: DescriptionEntry, text: string) {
    entry.imgTxt = text;
    entry.isChanged = true;
  }

  get hasChanges() {
    return this.dataSource.some(({ isChanged }) => isChanged);
  }

  /** After an edit. */
  dealDataSource() {
    for (const entry of this.dataSource) {
      entry.textLines = linesOf(entry);
      entry.edit = false;
    }
  }

  /** Gives one goods its text, or all of them. */
  async saveAiIntelligentDesc(entry?: DescriptionEntry) {
    const entries = entry ? [entry] : this.dataSource;
    const jsonParam = entries.map(
      ({ edit: _edit, textLines: _lines, isChanged: _isChanged, ...row }) => row,
    );
    await GoodsApi.saveAiIntelligentDesc({ jsonParam });
    runInAction(() => {
      for (const saved of entries) saved.isChanged = false;
    });
  }
}
