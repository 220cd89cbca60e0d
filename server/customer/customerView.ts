import type { Session } from '../core/people/session';
import { settingOf } from '../core/records/record';

/** What the shop notes of its customers beside the fields that everybody has. */
export interface CustomerProperty {
  /** Its key in `extProps`. */
  name: string;
  caption: string;
  unit: string;
}

export const CUSTOMER_VIEW = 'customerView';

/** Which properties of customers are shown; without a choice of the shop, the ordinary ones. */
export function customerView(session: Session): {
  support: boolean;
  selfView: { tds: string; options: string };
} {
  const { tds = '', options = [] } = settingOf(CUSTOMER_VIEW, session);
  return { support: Boolean(tds), selfView: { tds, options: JSON.stringify(options) } };
}

export const customerProperties = (session: Session): CustomerProperty[] =>
  settingOf(CUSTOMER_VIEW, session).options ?? [];
