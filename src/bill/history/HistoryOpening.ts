import type { DateBounds } from '../../components/filter/dateBounds';
import type { ListParams } from '../../components/list/ListBaseStore';
import type { BillFullLine } from '../details/BillFullRecord';

/** How a screen wants the lists to begin. */
export interface HistoryOpening {
  date?: DateBounds;
  /** "-1" for all shops. */
  shopId?: number | string;
  /** What its search field says at first. */
  search?: string;
  /** What the panel has chosen at first, such as failed payments only. */
  filter?: ListParams;
  /** Everything that one customer bought, whenever it was. */
  isFromBuyRecords?: boolean;
  /** Conditions that hold whatever the user chooses. */
  passedFilterParam?: ListParams;
  /** With it the list is there to choose a purchase, whose lines it gets. */
  backHandler?: (lines: BillFullLine[]) => void;
}
