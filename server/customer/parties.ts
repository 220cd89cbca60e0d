import { plus } from '../../src/core/numbers/DecimalMath';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { HIDDEN } from '../../src/core/texts/hidden';
import { balancesOf, seenMoney } from '../bill/billMoney';
import type { Fields } from '../core/forms/form';
import { isApart, isKnownTo, type PartyKind, stateColumn, stateIn } from '../core/people/knownTo';
import { may, maySee, need } from '../core/people/rights';
import { type Form, refuse, type Session } from '../core/people/session';
import { countedBy, total } from '../core/records/ledger';
import { onlyFields } from '../core/records/onlyFields';
import { type Condition, get, idsOf, type ListOptions, type Rec } from '../core/records/record';
import { sees } from '../core/records/sight';
import { readBy, supplierRatios } from '../goods/costRatios';
import { balanceOf, customerConditions, customerFields, SCORE } from './customerConditions';
import { paidRankOf } from './runningRanks';

/** A party of the caller's own unit, and of his own shop where those are kept apart. */
export function getParty(kind: PartyKind, id: unknown, session: Session) {
  const party = get(kind, id, session);
  if (isApart(kind, session) && !isKnownTo(party, session.shopId)) refuse('本门店没有此资料');
  return { ...party, flag: stateIn(kind, party, session) };
}

/** Those in use, those who are stopped, or both. */
function stateCondition(kind: PartyKind, { flag }: Fields<'flag'>, session: Session): Condition[] {
  const asked = String(flag ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number);
  if (!asked.length) return [];
  return [[`${stateColumn(kind, session)} IN (${asked.map(() => '?').join()})`, ...asked]];
}

function shopCondition(
  kind: PartyKind,
  { shopId, ofAllShops }: Fields<'shopId' | 'ofAllShops'>,
  session: Session,
): Condition[] {
  if (!isApart(kind, session)) {
    const chosen = ofAllShops ? -1 : Number(shopId) || -1;
    return chosen === -1 ? [] : [['shopId = ?', chosen]];
  }
  return [
    [
      "(shopId = ? OR instr(',' || ifnull(json_extract(data, '$.joinedShops'), '') || ',', ?))",
      session.shopId,
      `,${session.shopId},`,
    ],
  ];
}

/** A number that somebody may not see isn't his to replace. */
export function checkNumber(known: unknown, given: unknown, session: Session) {
  if (known && given !== undefined && given !== known) need(Features.customer.checkPhone, session);
}

/** What he owed or had when he was entered. */
export const openingMoneyOf = (id: number) =>
  plus(countedBy(id, 'stored', id), countedBy(id, 'balance', id));

export const correctableOpening = (id: number, { isBoss }: Session) =>
  isBoss && { openingMoney: openingMoneyOf(id) };

/** Of a supplier whose name somebody may not know. */
const NAMELESS = 'id ver flag unitId shopId createdDate updatedDate rank';

/** What a list shows of a supplier: no more than the person may see. */
function supplierRow(supplier: Rec<'sc_org_supp'>, session: Session) {
  const balance = maySee(Generals.providerBalance, session) && {
    balance: total('balance', supplier.id),
  };
  if (!maySee(Generals.provider, session)) {
    return { ...onlyFields(supplier, NAMELESS), ...balance };
  }
  const known = { ...supplier, vxCaption: { addrId: supplier.address ?? '' } };
  const shown = readBy(session, known, supplierRatios);
  return { ...shown, code: supplier.code ?? null, ...balance };
}

/** The same of a customer; one without a number isn't one whose number is hidden. */
export function customerRow({ mobile = '', ...customer }: Rec<'sc_user_cust'>, session: Session) {
  return {
    ...customer,
    vxCaption: { addrId: customer.address ?? '' },
    ...(may(Features.customer.checkPhone, session) && { mobile }),
    ...seenMoney(balancesOf(customer.id, session), session),
    svip: paidRankOf(customer.id, session),
  };
}

export const partyOptions = (kind: PartyKind): ListOptions<PartyKind, Partial<Rec<PartyKind>>> => {
  const isCustomer = kind === 'sc_user_cust';
  return {
    orderBy: 'updatedDate desc',
    ignore: [
      'forceNewest',
      'includeBalance',
      'searchList',
      'ofAllShops',
      'fillData',
      'flag',
      'shopId',
      ...(isCustomer ? customerFields : []),
    ],
    orders: (session) => ({ balance: balanceOf(kind, session), score: SCORE }),
    conditions: (form, session) => [
      ...stateCondition(kind, form, session),
      ...shopCondition(kind, form, session),
      ...(isCustomer ? customerConditions(form, session) : []),
    ],
    each(record, session, form) {
      const party = { ...record, flag: stateIn(kind, record, session) };
      const isAlone = Number(form.id) > 0;
      const opening = isAlone && correctableOpening(record.id, session);
      if (!isCustomer) return { ...supplierRow(party, session), ...opening };
      const row = { ...customerRow(party, session), ...opening };
      // Whoever sells knows whom he has chosen.
      const isNamed = isAlone || sees('customers', session);
      return isNamed ? row : { ...row, userName: HIDDEN, namePy: '' };
    },
  };
};

/** Whom a list shows: the same for its rows, its sums, and what is done to all of them. */
export const partyIds = (kind: PartyKind, form: Form, session: Session) =>
  idsOf(kind, form, session, partyOptions(kind));
