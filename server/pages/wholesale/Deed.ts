import type { Session } from '../../core/people/session';
import type { Rec } from '../../core/records/record';
import type { PageForm } from '../PageForm';

export interface Trade {
  /** Who sells: the wholesaler or the head office. */
  session: Session;
  /** His customer, which stands for a shop. */
  buyer: Rec<'sc_user_cust'>;
}

/** One thing that he does: what its form asks, and what follows when it is sent. */
export interface Deed {
  title: string;
  fields(trade: Trade): string;
  /** Gives a sentence on how it went. */
  run(form: PageForm, trade: Trade): string;
}
