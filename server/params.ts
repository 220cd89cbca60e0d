import { rows, value } from './db';
import { get, insert, update } from './record';
import type { Form, Session } from './session';

/** Whose parameter it is: the system, the tenant, a unit, a shop, a role or a person. */
export const OWNER = { system: 1, tenant: 5, unit: 7, shop: 9, role: 11, user: 13 } as const;

interface Param {
  id: number;
  code: string;
  val: string;
}

const FIND = `SELECT id, json_extract(data, '$.code') code, json_extract(data, '$.val') val
  FROM rec WHERE kind = 'param' AND json_extract(data, '$.ownerKind') = ?
  AND json_extract(data, '$.ownerId') = ?`;

/** The values of an owner by code; without codes all of them. */
export function paramsOf(ownerKind: number, ownerId: number, codes?: string[]) {
  const found = rows<Param>(FIND, ownerKind, ownerId);
  const asked = codes && new Set(codes);
  return Object.fromEntries(
    found.filter(({ code }) => !asked || asked.has(code)).map(({ code, val }) => [code, val]),
  );
}

export function saveParam(
  owner: { ownerKind: number; ownerId: number },
  code: string,
  val: unknown,
  session: Session,
) {
  const text = typeof val === 'object' ? JSON.stringify(val) : String(val ?? '');
  const known = rows<Param>(FIND, owner.ownerKind, owner.ownerId).find(
    (param) => param.code === code,
  );
  if (known) update('param', known.id, { val: text }, session);
  else insert('param', { ...owner, code, val: text }, session);
}

/** A parameter of the shop or, where the shop has none, of its unit. */
export function shopParam(code: string, { shopId, unitId }: Pick<Session, 'shopId' | 'unitId'>) {
  const own = (ownerKind: number, ownerId: number) =>
    value<string>(`SELECT val FROM (${FIND}) WHERE code = ?`, ownerKind, ownerId, code);
  return own(OWNER.shop, shopId) ?? own(OWNER.unit, unitId);
}

export function tenantOf(session: Pick<Session, 'unitId'>): number {
  return (get('unit', session.unitId, session) as Form).tenantId;
}
