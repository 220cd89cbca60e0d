import { action, makeObservable, observable } from 'mobx';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../components/list/ListBaseStore';
import type { Sticker } from './Sticker';
import { StickerSvc } from './StickerSvc';
import type { StickerOperations } from './stickerOperations';

/** The stickers of all shops of the business. */
export class PastersStore extends ListBaseStore<Sticker> {
  /** The business can still have its free stickers. */
  canPickUp = false;
  /** Where the shop finds the codes of new stickers, if nobody sends any. */
  printPage?: string = undefined;
  searchToken = '';

  constructor(private readonly operations: StickerOperations = StickerSvc) {
    super();
    this.cellKey = 'code';
    makeObservable(this, {
      canPickUp: observable,
      printPage: observable,
      searchToken: observable,
      setSearchToken: action,
    });
  }

  setSearchToken(text: string) {
    this.searchToken = text;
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
