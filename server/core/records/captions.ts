import { HIDDEN } from '../../../src/core/texts/hidden';
import { searchable } from '../../../src/core/texts/searchable';
import { DictType } from '../../../src/db/DictType';
import type { Session } from '../people/session';
import { onWrite, rows } from './db';
import { numberSays } from './hiddenFields';
import { type Reader, sees } from './sight';

const dict = (typeId: number) => ({ kind: 'sc_dict', name: 'codeName', typeId });
const customer = { kind: 'sc_user_cust', name: 'userName' };
const supplier = { kind: 'sc_org_supp', name: 'name' };
const brand = dict(DictType.brand);
const staff = { kind: 'hr_staff', name: 'userName' };
const shop = { kind: 'shop', name: 'name' };
const account = { kind: 'account', name: 'name' };

/** Field names mean the same in every record, so this table names whatever they point to. */
const ENTITIES: Record<string, { kind: string; name: string; typeId?: number }> = {
  shopId: shop,
  shopIds: shop,
  inShopId: shop,
  outShopId: shop,
  otherShopId: shop,
  targetShopId: shop,
  invId: shop,
  compId: customer,
  custId: customer,
  traderId: customer,
  referrerId: customer,
  suppId: supplier,
  ownerId: staff,
  ownerIds: staff,
  staffId: staff,
  staffIds: staff,
  sellerId: staff,
  deliver: staff,
  receiver: staff,
  changedBy: staff,
  createdBy: staff,
  updatedBy: staff,
  accountId: account,
  acctId: account,
  tenantSpuId: { kind: 'dres_style', name: 'name' },
  classId: { kind: 'dres_style_class', name: 'name' },
  colorId: dict(DictType.color),
  sizeId: dict(DictType.size),
  colorIds: dict(DictType.color),
  sizeIds: dict(DictType.size),
  brandId: brand,
  season: dict(DictType.season),
  unit: dict(DictType.unit),
  rank: dict(DictType.vipRank),
  priceType: dict(DictType.priceType),
  servClass: dict(DictType.servClass),
  styleId: dict(DictType.style),
  liningId: dict(DictType.lining),
  execStdId: dict(DictType.execStd),
  safetyCatId: dict(DictType.safetyCat),
  gradeId: dict(DictType.grade),
  originId: dict(DictType.origin),
  inspecterId: dict(DictType.inspecter),
  inmaterial: dict(DictType.inmaterial),
  ingredients: dict(DictType.ingredients),
};

const PICTURES = [
  'docId',
  'docIds',
  'fileId',
  'avatar',
  'logoFileId',
  'logoPrintFileId',
  'modelDocId',
  'logoDocId',
];

const NAMED = new Set(Object.values(ENTITIES).map(({ kind }) => kind));

let names = new Map<string, Map<string, string>>();
onWrite((kind) => {
  if (kind === '' || NAMED.has(kind)) names = new Map();
});

function namesOf({ kind, name, typeId }: (typeof ENTITIES)[string], unitId: number) {
  const key = [kind, typeId, unitId].join();
  let known = names.get(key);
  if (!known) {
    const found = rows<{ id: number; name: string }>(
      typeId
        ? `SELECT json_extract(data, '$.codeValue') id, json_extract(data, ?) name FROM rec
           WHERE kind = ? AND unitId = ? AND json_extract(data, '$.typeId') = ?`
        : 'SELECT id, json_extract(data, ?) name FROM rec WHERE kind = ? AND unitId = ?',
      `$.${name}`,
      kind,
      unitId,
      ...(typeId ? [typeId] : []),
    );
    known = new Map(found.map((entry) => [String(entry.id), entry.name]));
    names.set(key, known);
  }
  return known;
}

/** An id of 0 points to nothing; only the first level of membership is number 0. */
const isNobody = (field: string, given: unknown) =>
  field === 'rank' ? given === undefined || given === null || given === '' : !given;

/** The display text of an id field; of a joined list the texts joined. */
export function caption(field: string, given: unknown, session: Reader) {
  const entity = ENTITIES[field];
  if (!entity || isNobody(field, given)) return '';
  const known = namesOf(entity, session.unitId);
  const texts = String(given)
    .split(',')
    .flatMap((id) => known.get(id) ?? []);
  if (texts.length && entity === customer && !sees('customers', session)) return HIDDEN;
  if (texts.length || field !== 'compId') return texts.join();
  return namesOf(supplier, session.unitId).get(String(given)) ?? '';
}

const isCustomer = (id: unknown, { unitId }: Pick<Session, 'unitId'>) =>
  namesOf(customer, unitId).has(String(id));

export const isReference = (field: string) => field in ENTITIES;

/** Of a phone number people say the last four digits. */
const PHONE = /^\d{4,}$/;

function idsOfPhone(digits: string, session: Session) {
  const [sql, ...values] = numberSays("json_extract(data, '$.mobile')", digits, session);
  return rows<{ id: number }>(
    `SELECT id FROM rec WHERE kind = 'sc_user_cust' AND unitId = ? AND ${sql}`,
    session.unitId,
    ...values,
  ).map(({ id }) => String(id));
}

/**
 * The ids that such a field can hold when it points to somebody or something with this in its name, or
 * to a customer with this phone number.
 */
export function idsNamed(field: string, word: string, session: Session) {
  const isParty = field === 'compId';
  const entities = isParty ? [customer, supplier] : [ENTITIES[field]];
  const read = entities.filter(
    (entity) =>
      (entity !== customer || sees('customers', session)) &&
      (entity !== supplier || sees('suppliers', session)) &&
      (entity !== brand || sees('brands', session)),
  );
  const named = read.flatMap((entity) =>
    [...namesOf(entity, session.unitId)]
      .filter(([, name]) => searchable(name).includes(word))
      .map(([id]) => id),
  );
  return isParty && PHONE.test(word) ? [...named, ...idsOfPhone(word, session)] : named;
}

export function pictureVariants(docIds: unknown, { origin }: Pick<Session, 'origin'>) {
  const address = (id: string, size: string) =>
    `${origin}/doc/stream/${encodeURIComponent(id)}!${size}`;
  return String(docIds ?? '')
    .split(',')
    .filter(Boolean)
    .map((id) => ({
      org: [address(id, 'org')],
      h120: [address(id, 'h120')],
      h360: [address(id, 'h360')],
      h640: [address(id, 'h640')],
    }));
}

const isSupplier = (field: string, given: unknown, session: Session) =>
  field === 'suppId' || (field === 'compId' && !isCustomer(given, session));

/** The same for who may not read of every supplier and brand. */
export function seenCaption(field: string, given: unknown, session: Session) {
  const isHidden =
    (isSupplier(field, given, session) && !sees('suppliers', session)) ||
    (ENTITIES[field] === brand && !sees('brands', session));
  return isHidden ? '' : caption(field, given, session);
}

interface Captions {
  vxCaption?: Record<string, string>;
  vxDocCaptions?: Record<string, ReturnType<typeof pictureVariants>>;
}

/** Rows with the display texts of their id fields and the addresses of their pictures. */
export function withCaptions<Row extends object>(list: Row[], session: Session) {
  return list.map((row) => {
    const own: Captions = row;
    const vxCaption: Record<string, string> = {};
    const vxDocCaptions: Required<Captions>['vxDocCaptions'] = {};
    for (const [field, given] of Object.entries(row)) {
      if (isNobody(field, given) || typeof given === 'object') continue;
      if (field in ENTITIES) {
        vxCaption[field] = seenCaption(field, given, session);
      }
      if (!PICTURES.includes(field)) continue;
      vxDocCaptions[field] = pictureVariants(given, session);
      vxCaption[field] = vxDocCaptions[field].map(({ org }) => org[0]).join();
    }
    return {
      ...row,
      vxCaption: { ...vxCaption, ...own.vxCaption },
      ...(Object.keys(vxDocCaptions).length && {
        vxDocCaptions: { ...vxDocCaptions, ...own.vxDocCaptions },
      }),
    };
  });
}
