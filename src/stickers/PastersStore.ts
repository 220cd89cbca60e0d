import { makeObservable, observable } from 'mobx';
import type { ListParams, ListResponse } from '../components/list/ListBaseStore';
import { SearchedListStore } from '../components/list/SearchedListStore';
import type { Sticker } from './Sticker';
import { StickerSvc } from './StickerSvc';
import type { StickerOperations } from './stickerOperations';

/** The stickers of all shops of the business. */
export class PastersStore extends SearchedListStore<Sticker> {
  /** The business can still have its free stickers. */
  canPickUp = false;
  /** Where the shop finds the codes of new stickers, if nobody sends any. */
  printPage?: string = undefined;

  constructor(private readonly operations: StickerOperations = StickerSvc) {
    super();
    this.cellKey = 'code';
    makeObservable(this, {
      canPickUp: observable,
      printPage: observable,
    });
  }

  override formData(): ListParams {
    const searchToken = this.searchToken.trim();
    return { ...super.formData(), ...(searchToken && { searchToken }) };
  }

  executeRequest(params: ListParams) {
    return this.operations.list(params);
  }

  override dealResponse(response: ListResponse<Sticker>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    const { canPickUp, printPage } = (response.data ?? {}) as Partial<PastersStore>;
    this.canPickUp = Boolean(canPickUp);
    this.printPage = printPage;
  }
}
