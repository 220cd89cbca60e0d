import type { JSValue } from 'node-sqlite3-wasm';
import { searchable, wordsIn } from '../../../src/core/texts/searchable';
import { syncedTables, type TableType } from '../../../src/db/tableTypes';
import type { NamedRecords, Paged, Fields as Sent } from '../forms/form';
import { type Handler, refuse, type Session, writing } from '../people/session';
import { idsNamed, isReference, withCaptions } from './captions';
import { onWrite, row, rows, run, tellWritten, value } from './db';
import type { FieldTypes } from './fieldTypes';
import { hasWord } from './hasWord';
import { hiddenPart, numberSays } from './hiddenFields';
import { once } from './once';
import { onlyFields } from './onlyFields';
import { type FieldOf, type Kind, recordFields, type Words } from './recordFields';
import type { Settings } from './settings';
import { noteChange } from './stopping';

/** Every record has these. */
type Common = {
  id: number;
  unitId: number;
  shopId: number;
  flag: number;
  ver: number;
  createdBy: number;
  createdDate: string;
  updatedBy: number;
  updatedDate: string;
};

type Typed<K extends Kind> = K extends Kind
  ? Pick<FieldTypes, FieldOf<K> & keyof FieldTypes>
  : never;

/** What a record may say. */
type Fields<K extends Kind> = Partial<Common> & {
  // biome-ignore lint/suspicious/noExplicitAny: the list names these fields, not their types
  [Field in FieldOf<K>]?: Field extends keyof FieldTypes ? FieldTypes[Field] : any;
};

/** A record of a kind. Of several kinds, or where none is named, it surely says what all of them do. */
export type Rec<K extends Kind = Kind> = Common &
  Fields<K> &
  Pick<FieldTypes, keyof Typed<K> & keyof FieldTypes>;

type Name<K extends Kind> = FieldOf<K> | keyof Common;

interface StoredRow {
  id: number;
  data: string;
}

const twoDigits = (part: number) => String(part).padStart(2, '0');

export function dateText(date = new Date()) {
  return [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(twoDigits).join('-');
}

/** The day so many days before today; below 0, one that comes. Some days have 23 hours, or 25. */
export function daysAgo(days: number) {
  const date = new Date();
  date.setDate(date.getDate() - days);
  return dateText(date);
}

export function timeText(date = new Date()) {
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':');
  return `${dateText(date)} ${time}`;
}

// --- Single records ---------------------------------------------------------------------------

let lastId: number | undefined;
let lastRev: number | undefined;
let knownFields = new Map<string, Set<string>>();

onWrite((kind) => {
  if (kind) return;
  lastId = undefined;
  lastRev = undefined;
  knownFields = new Map();
});

function nextId(wanted: number) {
  lastId ??= value('SELECT max(id) FROM rec') ?? 0;
  const id = wanted || lastId + 1;
  lastId = Math.max(lastId, id);
  return id;
}

/** The number of a record that names itself. */
export const freeId = () => nextId(0);

function nextRev() {
  lastRev ??= value('SELECT max(rev) FROM rec') ?? 0;
  lastRev += 1;
  return lastRev;
}

/** What records of a kind can say; nothing while there are none. */
function fieldsOf(kind: Kind) {
  let fields = knownFields.get(kind);
  if (!fields) {
    const names = rows<{ name: string }>('SELECT name FROM field WHERE kind = ?', kind);
    // No record of an older shop has what came later.
    const declared = [
      ...recordFields[kind].split(' '),
      ...Object.keys(syncedTables[kind as TableType]?.columns ?? {}),
    ];
    fields = new Set(names.length ? ['id', ...names.map(({ name }) => name), ...declared] : []);
    knownFields.set(kind, fields);
  }
  return fields;
}

function noteFields(kind: Kind, fields: object) {
  const known = fieldsOf(kind);
  const isFirst = !known.size;
  for (const name of Object.keys(fields)) {
    if (known.has(name) || !/^\w+$/.test(name)) continue;
    known.add(name);
    run('INSERT OR IGNORE INTO field VALUES(?, ?)', kind, name);
  }
  if (isFirst) knownFields.delete(kind);
}

export function insert<K extends Kind>(kind: K, fields: Fields<K>, session: Session): Rec<K> {
  const now = timeText();
  const own = {
    unitId: session.unitId,
    shopId: session.shopId,
    flag: 1,
    ver: 1,
    createdBy: session.userId,
    createdDate: now,
    updatedBy: session.userId,
    updatedDate: now,
    ...fields,
  };
  noteFields(kind, own);
  const id = nextId(Number(fields.id) || 0);
  const record = { ...own, id } as Rec<K>;
  run(
    'INSERT INTO rec VALUES(?, ?, ?, ?, ?, ?, ?)',
    id,
    kind,
    record.unitId,
    record.shopId,
    record.flag,
    nextRev(),
    JSON.stringify(record),
  );
  tellWritten(kind, record);
  return record;
}

export function update<K extends Kind>(
  kind: K,
  id: number,
  fields: Fields<K>,
  session: Session,
): Rec<K> {
  const old = get(kind, id, session);
  const now = { updatedBy: session.userId, updatedDate: timeText() };
  return change(kind, old, { ...fields, ...now, ver: (old.ver ?? 0) + 1 });
}

/** Notes what follows from other records: whoever has this one open may still save it. */
export const annotate = <K extends Kind>(
  kind: K,
  id: number,
  fields: Fields<K>,
  session: Session,
): Rec<K> => change(kind, get(kind, id, session), fields);

function change<K extends Kind>(kind: K, old: Rec<K>, fields: Fields<K>): Rec<K> {
  const { id, unitId } = old;
  const record = { ...old, ...fields, id, unitId };
  noteFields(kind, fields);
  run(
    'UPDATE rec SET shopId = ?, flag = ?, rev = ?, data = ? WHERE id = ?',
    record.shopId,
    record.flag,
    nextRev(),
    JSON.stringify(record),
    id,
  );
  tellWritten(kind, record);
  noteChange(kind, old, record);
  return record;
}

/** A record of the caller's own unit, or nothing. */
export function find<K extends Kind>(
  kind: K,
  id: unknown,
  session: Pick<Session, 'unitId'>,
): Rec<K> | undefined {
  if (!Number(id)) return;
  const found = row<StoredRow>(
    'SELECT id, data FROM rec WHERE id = ? AND kind = ? AND unitId = ?',
    // Read as the ledger reads it: "0x10" finds no goods whose stock it doesn't move.
    typeof id === 'number' ? id : String(id),
    kind,
    session.unitId,
  );
  return found && JSON.parse(found.data);
}

export function get<K extends Kind>(
  kind: K,
  id: unknown,
  session: Pick<Session, 'unitId'>,
): Rec<K> {
  return find(kind, id, session) ?? refuse('数据不存在或已被删除');
}

/** The ids that a form names: `id`, `ids`, or a list as its whole content. */
export function idsIn({ id, ids, list: whole }: NamedRecords): number[] {
  const given = whole ?? ids ?? id ?? [];
  const parts = Array.isArray(given) ? given : String(given).split(',');
  return parts.map((part) => Number(part?.id ?? part)).filter(Boolean);
}

// --- Lists ------------------------------------------------------------------------------------

/** Records of these kinds belong to one shop; all others to the whole unit. */
const KINDS_OF_A_SHOP = new Set<string>();

/** Makes the `shopId` that a caller's form names filter the lists of a kind. */
export function belongsToShop(...kinds: string[]) {
  for (const kind of kinds) KINDS_OF_A_SHOP.add(kind);
}

/** Records of these kinds are bills: each has its `proDate`. */
const BILLS = new Set<string>();

/** Lets the index of bills serve the lists of a kind. */
export function areBills(...kinds: string[]) {
  for (const kind of kinds) BILLS.add(kind);
  belongsToShop(...kinds);
}

const CONTROL_FIELDS = new Set([
  'apiKey',
  'sessionId',
  'language',
  'productCode',
  'wrapper',
  'pageNo',
  'pageSize',
  'orderBy',
  'orderByDesc',
  'searchToken',
  'searchKey',
  'unitId',
  'ver',
  'hashKey',
]);

type Operator = 'NotIn' | 'In' | 'Gte' | 'Lte' | 'Gt' | 'Lt' | 'Ne';

const OPERATORS: [suffix: Operator, sql: string][] = [
  ['NotIn', 'NOT IN (SELECT value FROM json_each(?))'],
  ['In', 'IN (SELECT value FROM json_each(?))'],
  ['Gte', '>= ?'],
  ['Lte', '<= ?'],
  ['Gt', '> ?'],
  ['Lt', '< ?'],
  ['Ne', 'NOT IN (SELECT value FROM json_each(?))'],
];

/** Fields of a form as conditions; their values are always bound. */
class Conditions {
  table = 'rec';
  parts: string[] = [];
  values: JSValue[] = [];

  add(sql: string, ...values: JSValue[]) {
    this.parts.push(sql);
    this.values.push(...values);
  }

  get sql() {
    return this.parts.join(' AND ');
  }
}

const COLUMNS = ['id', 'unitId', 'shopId', 'flag'];

/** A known field in a statement. Written like this, an index on it is found. */
const column = (field: string) =>
  COLUMNS.includes(field) ? field : `json_extract(data, '$.${field}')`;

const isNumeric = (text: string) => text !== '' && Number.isFinite(Number(text));

/** Ids come as text and lie there as numbers, or the other way round. */
function bothForms(given: unknown) {
  const parts = Array.isArray(given) ? given : String(given).split(',');
  return JSON.stringify(
    parts.flatMap((part) => {
      const text = String(part);
      if (text === 'true' || text === 'false') return [text === 'true' ? 1 : 0, text];
      return isNumeric(text) ? [Number(text), text] : [text];
    }),
  );
}

/** A condition that a field has one of the values given. */
function isOneOf(conditions: Conditions, field: string, given: unknown) {
  const forms = bothForms(given);
  const few = JSON.parse(forms) as JSValue[];
  const places = few.map(() => '?').join();
  if (few.length && few.length <= 2) conditions.add(`${column(field)} IN (${places})`, ...few);
  else conditions.add(`${column(field)} IN (SELECT value FROM json_each(?))`, forms);
  return true;
}

function limit(sql: string, given: unknown) {
  const text = String(given);
  // A day as the upper limit includes its last second.
  if (sql.startsWith('<=') && /^\d{4}-\d\d-\d\d$/.test(text)) return `${text} 23:59:59`;
  return isNumeric(text) ? Number(text) : text;
}

const isGiven = (given: unknown) => given !== undefined && given !== null && given !== '';

/** All that a condition could be about: `mobileGte` about `mobile`. */
const fieldOf = (name: string) =>
  OPERATORS.map(([suffix]) => suffix)
    .filter((suffix) => name.endsWith(suffix))
    .map((suffix) => name.slice(0, -suffix.length))[0] ?? name;

/** Who may not read a number can ask for one that he knows, not whether it is among others. */
function checkHidden(kind: Kind, name: string, given: unknown, session: Session) {
  const hidden = hiddenPart(kind, fieldOf(name), session);
  const isKnown =
    hidden === 'numbers' && name === fieldOf(name) && /^\+?\d{5,}$/.test(String(given));
  if (hidden && !isKnown) refuse('您当前暂无该权限');
}

/** Gives false for a condition that no record of the kind could answer. */
function addFilter(conditions: Conditions, known: Set<string>, name: string, given: unknown) {
  const equals = (field: string) => isOneOf(conditions, field, given);
  if (known.has(name)) return equals(name);
  for (const [suffix, sql] of OPERATORS) {
    const field = name.slice(0, -suffix.length);
    if (!name.endsWith(suffix) || !known.has(field)) continue;
    if (suffix === 'In') return equals(field);
    // What a record doesn't say is none of the values, but neither more nor less than one.
    if (sql.includes('json_each')) {
      conditions.add(`ifnull(${column(field)}, '') ${sql}`, bothForms(given));
    } else conditions.add(`${column(field)} ${sql}`, limit(sql, given));
    return true;
  }
  if (name.endsWith('Ids') && known.has(name.slice(0, -1))) return equals(name.slice(0, -1));
  return name === 'ids' && equals('id');
}

/** A part of an SQL condition with the values bound in it. */
export type Condition = [sql: string, ...values: JSValue[]];

/** What a list is asked for: conditions by the names of its records' fields, its page and its order. */
export type Asked = Readonly<Record<string, unknown>>;

/** What our own code asks of a kind: a condition on a field that it hasn't got doesn't compile. */
type Wanted<K extends Kind> = {
  readonly [Field in Name<K> | `${Name<K>}${Operator}` | 'ids' | 'searchToken']?: unknown;
};

export interface ListOptions<K extends Kind = Kind, Shown extends object = object> {
  /** Fields in which the search text is looked for; an id stands for the name behind it. */
  search?: Name<K>[];
  /** What a sought word can also mean, beside what stands in those fields. */
  searchAlso?(word: string, session: Session): Condition[];
  /** Numeric fields whose sums over the whole list come with it. */
  sum?: Name<K>[];
  /** The order when the caller names none. */
  orderBy?: string;
  /** What no field says but lists are ordered by, as an expression. */
  orders?(session: Session): Record<string, string>;
  /** Fields of every row that the list leaves out. */
  omit?: Name<K>[];
  /** The list is that of one shop, though the kind as such belongs to the unit. */
  ofShop?: boolean;
  /** Fields of the form that are no conditions here. Any other that no record has is refused. */
  ignore?: string[];
  /** Fields that may be asked for before any record has them. */
  optional?: string[];
  /** Conditions that always hold, in the form's own words. */
  where?: Asked | ((form: Asked, session: Session) => Asked);
  /** An index that has all that is asked, which the planner doesn't find by itself. */
  index?: string;
  /** Conditions that no field answers by itself. */
  conditions?(form: Asked, session: Session): Condition[];
  /** Adds worked-out fields to a row, or gives another one. */
  each?(row: Rec<K>, session: Session, form: Asked): Shown | undefined;
}

const SEARCHED = [
  'name',
  'namePy',
  'code',
  'codepy',
  'codeName',
  'namepy',
  'userName',
  'mobile',
  'telephone',
  'billNo',
  'rem',
];

/** A caller's form is checked; `records` and `count` are asked by our own code, which knows its fields. */
function conditionsFor<K extends Kind>(
  kind: K,
  form: Asked,
  options: ListOptions<K>,
  session: Session,
  isChecked = false,
) {
  const conditions = new Conditions();
  conditions.add('kind = ?', kind);
  conditions.add('unitId = ?', session.unitId);
  if (BILLS.has(kind) && !isGiven(form.id) && !isGiven(form.idIn)) {
    // The planner doesn't know how much longer it takes to open every bill.
    const isOfOne = Number(form.compId) > 0 && fieldsOf(kind).has('compId');
    conditions.table = `rec INDEXED BY ${isOfOne ? 'rec_by_party' : 'rec_heads'}`;
    conditions.add(`${column('proDate')} IS NOT NULL`);
  }
  if (!isGiven(form.flag)) conditions.add('flag >= 0');
  if (options.index) conditions.table = `rec INDEXED BY ${options.index}`;
  const known = fieldsOf(kind);
  for (const [name, given] of Object.entries(form)) {
    if (!isGiven(given) || CONTROL_FIELDS.has(name) || options.ignore?.includes(name)) continue;
    if (name === 'shopId' || name === 'shopIds') {
      const isMeant = !isChecked || KINDS_OF_A_SHOP.has(kind) || options.ofShop;
      if (isMeant && String(given) !== '-1') {
        isOneOf(conditions, 'shopId', given);
      }
      continue;
    }
    if (/Ids?$/.test(name) && String(given) === '-1') continue;
    if (isChecked) checkHidden(kind, name, given, session);
    if (addFilter(conditions, known, name, given)) continue;
    // Ignored, it would list everything, and a batch would change the whole shop.
    const isMistake = isChecked && known.size && !options.optional?.includes(name);
    if (isMistake) refuse(`列表“${kind}”没有条件“${name}”`);
    conditions.add('0');
    // Where nothing can be found, no index is of use, and to name one is an error.
    conditions.table = 'rec';
  }
  for (const [sql, ...values] of options.conditions?.(form, session) ?? []) {
    conditions.add(sql, ...values);
  }
  const searched = (options.search ?? SEARCHED).filter((field) => known.has(field));
  const isPlain = (field: string) => !isReference(field) && !hiddenPart(kind, field, session);
  const texts = searched.filter(isPlain).map(column);
  for (const word of searchedWords(form).map(searchable)) {
    if (!searched.length) break;
    const others = searched.filter((field) => !isPlain(field));
    const ways = others.map((field): Condition => {
      const hidden = hiddenPart(kind, field, session);
      if (hidden) return hidden === 'numbers' ? numberSays(column(field), word, session) : ['0'];
      const ids = bothForms(idsNamed(field, word, session));
      return [`${column(field)} IN (SELECT value FROM json_each(?))`, ids];
    });
    if (texts.length) ways.push([hasWord(...texts), word]);
    ways.push(...(options.searchAlso?.(word, session) ?? []));
    const sql = ways.map(([condition]) => condition).join(' OR ');
    conditions.add(`(${sql})`, ...ways.flatMap(([, ...values]) => values));
  }
  return conditions;
}

function orderOf(
  form: Sent<'orderBy' | 'orderByDesc'>,
  isKnown: (field: string) => boolean,
  standard: string,
  orders: Record<string, string> = {},
) {
  const order = new Conditions();
  const isDown = String(form.orderByDesc) === 'true' || String(form.orderByDesc) === '1';
  for (const part of String(form.orderBy || standard).split(',')) {
    const [field, direction = isDown ? 'desc' : 'asc'] = part.trim().split(/\s+/);
    if (!isKnown(field) && !orders[field]) continue;
    const down = direction.toLowerCase() === 'desc';
    order.add(`${orders[field] ?? column(field)} ${down ? 'DESC' : 'ASC'}`);
  }
  return order;
}

export function page(form: Paged) {
  const size = Number(form.pageSize) > 0 ? Number(form.pageSize) : -1;
  const number = Math.max(Number(form.pageNo) || 1, 1);
  return { size, offset: size > 0 ? (number - 1) * size : 0 };
}

/** What a form asks for of all that was found. */
export function pageOf<Found>(found: Found[], form: Paged) {
  const { size, offset } = page(form);
  return size > 0 ? found.slice(offset, offset + size) : found;
}

const searchedWords = ({ searchToken, searchKey }: Sent<'searchToken' | 'searchKey'>) =>
  wordsIn(searchToken || searchKey);

/** The records of these ids, in their order. */
function loadAll<K extends Kind>(ids: number[]): Rec<K>[] {
  const found = rows<StoredRow>(
    'SELECT id, data FROM rec WHERE id IN (SELECT value FROM json_each(?))',
    JSON.stringify(ids),
  );
  const byId = new Map(found.map(({ id, data }) => [id, data]));
  return ids.map((id) => JSON.parse(byId.get(id) as string));
}

/** A page of records with its total, sums and captions. */
export function listRecords<K extends Kind, Shown extends object = Rec<K>>(
  kind: K,
  given: Asked,
  session: Session,
  options: ListOptions<K, Shown> = {},
) {
  const { where } = options;
  const form = { ...given, ...(typeof where === 'function' ? where(given, session) : where) };
  const conditions = conditionsFor(kind, form, options, session, true);
  const standard = options.orderBy ?? 'id desc';
  const known = fieldsOf(kind);
  const isKnown = (field: string) => known.has(field) && !hiddenPart(kind, field, session);
  const order = orderOf(form, isKnown, standard, options.orders?.(session));
  const { size, offset } = page(form);
  const ids = rows<{ id: number }>(
    `SELECT id FROM ${conditions.table} WHERE ${conditions.sql}
     ORDER BY ${[...order.parts, 'id DESC'].join()} LIMIT ? OFFSET ?`,
    ...conditions.values,
    ...order.values,
    size,
    offset,
  ).map(({ id }) => id);
  const sums = (options.sum ?? []).filter((field) => known.has(field));
  const totals = row<Record<string, number>>(
    `SELECT ${['count(*) total', ...sums.map((field, index) => `sum(${column(field)}) s${index}`)].join()}
     FROM ${conditions.table} WHERE ${conditions.sql}`,
    ...conditions.values,
  );
  const matchedTokens = searchedWords(form);
  const list = loadAll<K>(ids).map((record) => {
    for (const field of options.omit ?? []) delete record[field];
    const shown = options.each?.(record, session, form) ?? record;
    return matchedTokens.length ? { ...shown, matchedTokens } : shown;
  });
  return {
    rows: withCaptions(list, session),
    total: totals?.total ?? 0,
    sum: Object.fromEntries(
      sums.map((field, index) => [field, roundMoney(totals?.[`s${index}`] ?? 0)]),
    ),
  };
}

/** Sums of decimals without the rest that binary numbers leave. */
export const roundMoney = (amount: number) => Math.round(amount * 1e6) / 1e6;

/** All records of a kind that fit the fields given, without captions. */
export function records<K extends Kind>(
  kind: K,
  form: Wanted<K>,
  session: Session,
  options: ListOptions<K> = {},
): Rec<K>[] {
  const conditions = conditionsFor(kind, form, options, session);
  return rows<StoredRow>(
    `SELECT id, data FROM ${conditions.table} WHERE ${conditions.sql} ORDER BY id`,
    ...conditions.values,
  ).map(({ data }) => JSON.parse(data));
}

/** Only the ids of the records that `records` would give. */
export function idsOf<K extends Kind>(
  kind: K,
  form: Asked,
  session: Session,
  options: ListOptions<K> = {},
): number[] {
  const conditions = conditionsFor(kind, form, options, session, true);
  // There may be 100,000: one text takes a third of the time of as many rows.
  const ids = value<string>(
    `SELECT json_group_array(id) FROM ${conditions.table} WHERE ${conditions.sql}`,
    ...conditions.values,
  );
  return JSON.parse(ids ?? '[]');
}

export function count<K extends Kind>(
  kind: K,
  form: Wanted<K>,
  session: Session,
  options: ListOptions<K> = {},
) {
  const conditions = conditionsFor(kind, form, options, session);
  return (
    value(
      `SELECT count(*) FROM ${conditions.table} WHERE ${conditions.sql}`,
      ...conditions.values,
    ) ?? 0
  );
}

/** Looks no further than the first one. */
export function isThereAny<K extends Kind>(kind: K, form: Wanted<K>, session: Session) {
  const { table, sql, values } = conditionsFor(kind, form, {}, session);
  return value(`SELECT EXISTS(SELECT 1 FROM ${table} WHERE ${sql})`, ...values) === 1;
}

// --- Handlers ---------------------------------------------------------------------------------

export const list =
  <K extends Kind>(kind: K, options: ListOptions<K> = {}): Handler =>
  (form, session) =>
    listRecords(kind, form, session, options);

export const getOne =
  (kind: Kind): Handler =>
  ({ id }, session) =>
    withCaptions([get(kind, id, session)], session)[0];

/** Who made or changed a record, and when, isn't for a form to say. */
const NOT_GIVEN = /^(vx(Doc)?Captions?|(cre|upd)ated(By|Date))$/;

/** What of a form belongs to a setting. */
function ownFields(form: object) {
  return Object.fromEntries(
    Object.entries(form).filter(([name]) => !CONTROL_FIELDS.has(name) && !NOT_GIVEN.test(name)),
  );
}

/** Saves these fields over the record of their `id` or as a new one. */
export function saveRecord(kind: Kind, { id, ...fields }: Fields<Kind>, session: Session) {
  const isNew = !(Number(id) > 0);
  return isNew ? insert(kind, fields, session) : update(kind, Number(id), fields, session);
}

/** What the compiler says of fields that a record of the kind hasn't got. */
interface MissingInRecordFields<Missing> {
  missing: Missing;
}

/** Names of fields that a form may set. */
type Settable<
  K extends Kind,
  Names extends string,
  Missing = Exclude<Words<Names>, FieldOf<K> | 'flag' | 'shopId'>,
> = [Missing] extends [never] ? Names : MissingInRecordFields<Missing>;

/** Takes the fields named of a form, or of what is made of it, and drops whatever stands beside them. */
export const save = <K extends Kind, Names extends string>(
  kind: K,
  fields: Names & Settable<K, Names>,
  prepare: (form: Sent<Words<Names> | 'id'>, session: Session) => Sent<Words<Names> | 'id'> = (
    form,
  ) => form,
): Handler =>
  once((form, session) => {
    const given = prepare(form, session);
    const saved = saveRecord(kind, { ...onlyFields(given, fields), id: given.id }, session);
    return { val: saved.id, id: saved.id, ver: saved.ver };
  });

export const flag = (kind: Kind, state: number): Handler =>
  writing((form, session) => {
    const ids = idsIn(form);
    for (const id of ids) update(kind, id, { flag: state }, session);
    return { val: ids.length };
  });

/** A group of settings that the unit has once. */
export const setting =
  <Code extends keyof Settings>(code: Code, standard: Settings[Code]): Handler =>
  (_form, session) => ({ ...standard, ...settingOf(code, session) });

let settings = new Map<string, object>();
onWrite((kind) => {
  if (!kind || kind === 'setting') settings = new Map();
});

/** A group of settings to read from: every barcode of a delivery asks for the same ones. */
export function settingOf<Code extends keyof Settings>(
  code: Code,
  session: Session,
): Partial<Settings[Code]> {
  const key = `${session.unitId} ${code}`;
  const known = settings.get(key) ?? records('setting', { code }, session)[0]?.value ?? {};
  settings.set(key, known);
  return known;
}

export const saveSetting = (code: keyof Settings): Handler =>
  writing((form, session) => {
    const found = records('setting', { code }, session)[0];
    const changed = { ...found?.value, ...ownFields(form) };
    if (found) update('setting', found.id, { value: changed }, session);
    else insert('setting', { code, value: changed }, session);
    return { val: 1 };
  });
