import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { balancesOf, seenMoney } from '../bill/billMoney';
import { shopParam } from '../core/params';
import { may, maySee, need } from '../core/people/rights';
import { type Form, refuse, type Session } from '../core/people/session';
import { total } from '../core/records/ledger';
import {
  annotate,
  type Condition,
  get,
  idsOf,
  type ListOptions,
  type Rec,
} from '../core/records/record';
import { HIDDEN, sees } from '../core/records/sight';
import { readBy, supplierRatios } from '../goods/costRatios';
import { balanceOf, customerConditions, customerFields, SCORE } from './customerConditions';
import { paidRankOf } from './runningRanks';

export type PartyKind = 'sc_user_cust' | 'sc_org_supp';

/** Whether each shop of the unit has customers or suppliers of its own. */
export function isApart(kind: PartyKind, session: Session): boolean {
  const hasOwnCustomers = shopParam('client_search_diffby_shop', session) === '1';
  const suppliers = shopParam('supp_search_diffby_shop', session);
  // Unless something else is said, suppliers are as the customers are.
  const isSaid = kind === 'sc_org_supp' && suppliers && suppliers !== '0';
  return isSaid ? suppliers === '1' : hasOwnCustomers;
}

/** A party belongs to the shop that added it, and to those that joined it later. */
export const isKnownTo = ({ shopId, joinedShops }: Rec, shop: number) =>
  shopId === shop ||
  String(joinedShops ?? '')
    .split(',')
    .map(Number)
    .includes(shop);

/** A party of the caller's own unit, and of his own shop where those are kept apart. */
export function getParty(kind: PartyKind, id: unknown, session: Session) {
  const party = get(kind, id, session);
  if (isApart(kind, session) && !isKnownTo(party, session.shopId)) refuse('本门店没有此资料');
  return party;
}

/** The party belongs to this shop too; the others keep it. */
export function joinShop(kind: PartyKind, { id, joinedShops }: Rec, session: Session) {
  const shops = [joinedShops, session.shopId].filter(Boolean).join();
  return annotate(kind, id, { joinedShops: shops }, session);
}

function shopCondition(
  kind: PartyKind,
  { shopId, ofAllShops }: Form,
  session: Session,
): Condition[] {
  const chosen = ofAllShops ? -1 : Number(shopId) || -1;
  const asked = isApart(kind, session) ? session.shopId : chosen;
  if (asked === -1) return [];
  return [
    [
      "(shopId = ? OR instr(',' || ifnull(json_extract(data, '$.joinedShops'), '') || ',', ?))",
      asked,
      `,${asked},`,
    ],
  ];
}

/** A number that somebody may not see isn't his to replace. */
export function checkNumber(known: unknown, given: unknown, session: Session) {
  if (known && given !== undefined && given !== known) need(Features.customer.checkPhone, session);
}

const withOnly = (record: Form, names: string[]) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => names.includes(name)));

/** Of a supplier whose name somebody may not know. */
const NAMELESS = ['id', 'ver', 'flag', 'unitId', 'shopId', 'createdDate', 'updatedDate', 'rank'];

/** What a list shows of a party: no more than the person may see. */
export function partyRow(kind: PartyKind, party: Form, session: Session): Form {
  const address = { ...party.vxCaption, addrId: party.address ?? '' };
  const known: Form = { ...party, vxCaption: address };
  if (kind === 'sc_org_supp') {
    const balance = maySee(Generals.providerBalance, session) && {
      balance: total('balance', party.id),
    };
    if (!maySee(Generals.provider, session)) {
      return { ...withOnly(party, NAMELESS), ...balance };
    }
    const shown = readBy(session, known, supplierRatios);
    return { ...shown, code: party.code ?? null, ...balance };
  }
  // A customer without a number isn't one whose number is hidden.
  const { mobile = '', ...withoutNumber } = known;
  return {
    ...withoutNumber,
    ...(may(Features.customer.checkPhone, session) && { mobile }),
    ...seenMoney(balancesOf(party.id, session), session),
    svip: paidRankOf(party.id, session),
  };
}

export const partyOptions = (kind: PartyKind): ListOptions => {
  const isCustomer = kind === 'sc_user_cust';
  return {
    orderBy: 'updatedDate desc',
    ignore: [
      'forceNewest',
      'includeBalance',
      'searchList',
      'ofAllShops',
      'fillData',
      'shopId',
      ...(isCustomer ? customerFields : []),
    ],
    orders: (session) => ({ balance: balanceOf(kind, session), score: SCORE }),
    conditions: (form, session) => [
      ...shopCondition(kind, form, session),
      ...(isCustomer ? customerConditions(form, session) : []),
    ],
    each(party, session, form) {
      const row = partyRow(kind, party, session);
      // Whoever sells knows whom he has chosen.
      const isNamed = !isCustomer || Number(form.id) > 0 || sees('customers', session);
      return isNamed ? row : { ...row, userName: HIDDEN, namePy: '' };
    },
  };
};

/** Whom a list shows: the same for its rows, its sums, and what is done to all of them. */
export const partyIds = (kind: PartyKind, form: Form, session: Session) =>
  idsOf(kind, form, session, partyOptions(kind));
