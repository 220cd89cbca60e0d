import type { ListParams } from '../../components/list/ListBaseStore';
import { ETicketStore, type TicketFilter } from '../../purchase/ticket/ETicketStore';
import type { TicketRow } from '../../purchase/ticket/TicketApiSvc';
import { withHighlights } from '../highlights';

/** What suppliers delivered and what the shop photographed, side by side. */
export class GetGoodsStore extends ETicketStore {
  constructor(filter: TicketFilter = {}) {
    super();
    this.setFilter(filter);
  }

  override setSearchToken(text: string) {
    this.searchToken = text;
  }

  override formData(): ListParams {
    const { withoutPhotos } = this.filterParams;
    return {
      ...super.formData(),
      allDeliveries: 1,
      ...(withoutPhotos && { ignoreTicketAlbum: 1 }),
    };
  }

  /** The lists of what was got call the amount `totalSum`. */
  get days() {
    return this.sections.map(({ key, data }) => ({
      key,
      data: data.map(({ totalMoney: totalSum, ...row }: TicketRow) =>
        withHighlights({ ...row, totalSum }, this.searchToken),
      ),
    }));
  }
}

export type GotRow = GetGoodsStore['days'][number]['data'][number];
