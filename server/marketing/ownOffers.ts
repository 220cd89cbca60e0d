import { mayEnter } from '../core/people/authorizations';
import type { Right } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { get, idsIn } from '../core/records/record';
import type { Kind } from '../core/records/recordFields';

/** What a shop made stays as it is for everybody who may not work there. */
export function refuseForeign(kind: Kind, id: unknown, session: Session) {
  if (!mayEnter(get(kind, id, session).shopId, session)) refuse('由其他门店创建，您不能修改或结束');
}

/** The right to change or end offers, those of one's own shops. */
export const toChange =
  (kind: Kind, right: string): Right =>
  (form, session) => {
    for (const id of idsIn(form)) refuseForeign(kind, id, session);
    return right;
  };
