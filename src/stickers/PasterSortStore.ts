import { makeAutoObservable } from 'mobx';
import { t } from '../core/texts/i18n';
import type { OwnFunction } from './Sticker';
import { ALL_FUNC_TYPES, isKnownType, type PasterType } from './stickerFunctions';
import type { FunctionChanges } from './stickerOperations';

/** The words with which a function begins. */
export const standardWords = (type: PasterType) => ({
  title: t(`sticker_${type}` as const),
  subTitle: t(`sticker_${type}_note` as const),
});

/** Which functions a sticker offers, and in what order. What this version doesn't know stays untouched. */
export class PasterSortStore {
  private former: PasterType[];
  types: PasterType[];

  constructor(funcs: Pick<OwnFunction, 'type'>[]) {
    this.former = funcs.map(({ type }) => type).filter(isKnownType);
    this.types = this.former;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get addable() {
    return ALL_FUNC_TYPES.filter((type) => !this.types.includes(type));
  }

  get hasChanges() {
    return this.types.join() !== this.former.join();
  }

  get changes(): FunctionChanges {
    return {
      added: this.types
        .filter((type) => !this.former.includes(type))
        .map((type) => ({ type, ...standardWords(type) })),
      removed: this.former.filter((type) => !this.types.includes(type)),
      order: this.types,
    };
  }

  add(type: PasterType) {
    if (!this.types.includes(type)) this.types = [...this.types, type];
  }

  remove(type: PasterType) {
    this.types = this.types.filter((other) => other !== type);
  }

  sort(types: PasterType[]) {
    this.types = types;
  }

  /** The server has them like this. */
  finish() {
    this.former = this.types;
  }
}
