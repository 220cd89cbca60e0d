import { mayEnter } from '../core/authorizations';
import { get, idsIn } from '../core/record';
import type { Kind } from '../core/recordFields';
import type { Right } from '../core/rights';
import { refuse, type Session } from '../core/session';

/** What a shop made stays as it is for everybody who may not work there. */
export function refuseForeign(kind: Kind, id: unknown, session: Session) {
  if (!mayEnter(get(kind, id, session).shopId, session)) refuse('由其他门店创建，您不能修改或结束');
}

/** The right to end offers, those of one's own shops. */
export const toEnd =
  (kind: Kind, right: string): Right =>
  (form, session) => {
    for (const id of idsIn(form)) refuseForeign(kind, id, session);
    return right;
  };
