import type { ListParams } from '../../components/list/ListBaseStore';
import { ETicketStore, type TicketFilter } from '../../purchase/ticket/ETicketStore';
import type { TicketRow } from '../../purchase/ticket/TicketApiSvc';
import { withHighlights } from '../highlights';

/** With what the list opens. */
export interface GotParams extends TicketFilter {
  /** Only what suppliers sent, without papers that the shop photographed. */
  withoutPhotos?: boolean;
}

/** What suppliers delivered and what the shop photographed, side by side. */
export class GetGoodsStore extends ETicketStore {
  private readonly withoutPhotos: boolean;

  constructor({ withoutPhotos = false, ...filter }: GotParams = {}) {
    super();
    this.withoutPhotos = withoutPhotos;
    this.setFilter(filter);
  }

  override setSearchToken(text: string) {
    this.searchToken = text;
  }

  override formData(): ListParams {
    return {
      ...super.formData(),
      allDeliveries: 1,
      ...(this.withoutPhotos && { ignoreTicketAlbum: 1 }),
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
