import { createHash } from 'node:crypto';
import { ALREADY_SAVED } from '../../../src/net/alreadySaved';
import type { Fields } from '../forms/form';
import { type Form, type Handler, refuse, type Session, writing } from '../people/session';
import { onWrite, row, rows, run, value } from './db';

/** What a repetition may have learnt meanwhile without being another form. */
const NOT_COMPARED = [
  'wrapper',
  'verifyCode',
  'securityCode',
  'consent',
  'moneyDay',
  'billedCashAmount',
];

/** What tells one save from another: each bill has it in its head. */
export type Keyed = Fields<'hashKey' | 'main' | 'id' | 'ver'>;

const hashKeyIn = ({ hashKey, main }: Keyed): string | undefined =>
  hashKey || main?.hashKey || main?.hashkey;

/** What is edited may keep the key of the first save. */
function keyOf(form: Keyed) {
  const { main, id = main?.id, ver = main?.ver } = form;
  const key = hashKeyIn(form) ?? refuse('保存请求缺少 hashKey');
  return [key, id, ver].filter(Boolean).join();
}

// --- What a save has left ---------------------------------------------------------------------

/** How far a record has come. Less than before means that somebody has taken a step back. */
const STAGES = ['flag', 'inOutFlag'] as const;

interface Saved extends Partial<Record<(typeof STAGES)[number], number>> {
  id: number;
  ver: number;
  updatedBy: number;
}

/** A record as a save has left it, and when. */
interface Left extends Saved {
  at: number;
  /** It came into being with the save. */
  isMade: boolean;
}

/** Of coupons for thousands, these stand for all. */
const MOST_NOTED = 100;

/** The save that is being done: its handler may consist of others that are done once by themselves. */
let current = '';
/** Whatever has a higher number was made by it. */
let lastBefore = 0;
/** The records that it has written so far. */
let written = new Map<number, { kind: string; record: Saved }>();

onWrite((kind, record) => {
  if (current && record) written.set(record.id, { kind, record: record as Saved });
});

/** The records that the answer names; where it only counts them, those that were made. */
function leftBy({ val, ids = val }: Fields<'val' | 'ids'>): Left[] {
  const all = [...written.values()];
  const named = String(ids)
    .split(',')
    .flatMap((id) => written.get(Number(id)) ?? []);
  const isMade = ({ kind, record }: (typeof all)[number]) =>
    kind === all[0].kind && record.ver === 1;
  const own = named.length ? named : all.filter(isMade);
  return own.slice(0, MOST_NOTED).map(({ record }) => {
    const { id, ver, updatedBy, flag, inOutFlag } = record;
    return { id, ver, updatedBy, flag, inOutFlag, at: Date.now(), isMade: id > lastBefore };
  });
}

interface Sent {
  form: string;
  reply: string;
  left: Left[];
}

/** What was sent before shops kept these records has none. */
const SENT = `SELECT form, reply, ifnull(records, '[]') records
  FROM sent LEFT JOIN savedRecords USING(key, unitId) WHERE unitId = ?`;

function findSent(condition: string, ...values: (string | number)[]): Sent | undefined {
  const found = row<Record<'form' | 'reply' | 'records', string>>(
    `${SENT} ${condition}`,
    ...values,
  );
  return found && { ...found, left: JSON.parse(found.records) };
}

const sentUnder = (key: string, { unitId }: Session) => findSent('AND key = ?', unitId, key);

/** The newest of what was saved under a key, whichever record its form named. */
const lastUnder = (hashKey: string, { unitId }: Session) =>
  findSent(
    `AND key >= ?2 AND key < ?2 || '-' AND (key = ?2 OR substr(key, length(?2) + 1, 1) = ',')
     ORDER BY json_extract(records, '$[0].at') DESC, key DESC`,
    unitId,
    hashKey,
  );

/** What others have done since with what was saved: taken it back, or changed it. */
function fateOf({ left }: Sent): { isEnded?: 1; isChanged?: 1; ver?: number } {
  const now = new Map(
    rows<{ id: number; data: string }>(
      'SELECT id, data FROM rec WHERE id IN (SELECT value FROM json_each(?))',
      JSON.stringify(left.map(({ id }) => id)),
    ).map(({ id, data }) => [id, JSON.parse(data) as Saved]),
  );
  const isTakenBack = (then: Left) =>
    STAGES.some((stage) => Number(now.get(then.id)?.[stage]) < Number(then[stage]));
  if (left.length && left.every(isTakenBack)) return { isEnded: 1 };
  const [only, ...others] = left;
  const ver = only && !others.length ? now.get(only.id)?.ver : undefined;
  return ver && ver > only.ver ? { isChanged: 1, ver } : {};
}

const answerOf = (known: Sent) => ({
  isSaved: 1,
  ...(JSON.parse(known.reply) as Fields<'billNo'>),
  ...fateOf(known),
});

/** The caller never heard of its first save, so it learns what became of it. */
function refuseRepetition(known: Sent): never {
  const data = answerOf(known);
  const { billNo = '' } = data;
  if (data.isEnded) refuse(`单据${billNo}已保存，之后已作废或撤销`, -1, { data });
  refuse(`单据${billNo}已保存，请勿重复提交`, ALREADY_SAVED, { data });
}

/** Whether two forms are tries of one save, whatever was corrected between them. */
export const isSameSave = (one: Keyed, other: Keyed) => keyOf(one) === keyOf(other);

/** Whether something was saved under the form's key, for this version of its record. */
export const wasSent = (form: Keyed, session: Session) =>
  Boolean(hashKeyIn(form) && sentUnder(keyOf(form), session));

/** Refuses a form whose key stands for something that is saved. */
export function refuseIfSent(form: Keyed, session: Session) {
  const known = sentUnder(keyOf(form), session);
  if (known) refuseRepetition(known);
}

/**
 * The answer to a save that its sender never got, with what has become of it since; nothing where none
 * was saved under the key. Who asks about a saved record names it, with the version that he changed.
 */
export const findAnswer: Handler = ({ hashKey, id, ver }, session) => {
  const known =
    hashKey && (id ? sentUnder(keyOf({ hashKey, id, ver }), session) : lastUnder(hashKey, session));
  return known ? answerOf(known) : {};
};

/**
 * Whether the record was made by the first try of this very save. Its answer got lost, so the second
 * try goes over it, and is nevertheless no change of something that was there before.
 */
export function wasMadeBy(form: Keyed, id: unknown, session: Session) {
  const hashKey = hashKeyIn(form);
  const first = hashKey ? sentUnder(hashKey, session) : undefined;
  return Boolean(first?.left.some((record) => record.id === Number(id) && record.isMade));
}

/**
 * The application waits half a minute for an answer, and a router is back a few minutes later: so long
 * the customer still stands at the till. Whoever comes later hears what is booked, and asks somebody who may
 * change it: a form can't prove that its answer got lost.
 */
const UNHEARD_MS = 10 * 60_000;

/**
 * Whether somebody corrects what he has just saved himself without hearing of it. He may, where he may
 * save it: nobody else has seen to it since.
 */
export function isOwnSave(form: Keyed, id: unknown, session: Session) {
  const hashKey = hashKeyIn(form);
  if (!hashKey || !wasMadeBy(form, id, session)) return false;
  const [first, last] = [sentUnder(hashKey, session), lastUnder(hashKey, session)];
  const [made] = first?.left ?? [];
  const [record] = last?.left ?? [];
  if (!last || !made || record?.updatedBy !== session.userId || fateOf(last).isChanged)
    return false;
  // A correction wins him no more time.
  return Date.now() - made.at < UNHEARD_MS;
}

function digest(form: object) {
  const compared = Object.entries(form).filter(([name]) => !NOT_COMPARED.includes(name));
  return createHash('sha256').update(JSON.stringify(compared)).digest('base64');
}

/**
 * For whatever makes a record, moves goods, money or points, or changes many: does the work once,
 * however often the form arrives, and gives a repetition the first answer, unless somebody has taken
 * back since what was done. The first form of a key counts; after a refusal the key is free again,
 * because nothing of the request stays.
 */
export const once = <Given extends object = Form>(handler: Handler<Given>): Handler<Given> =>
  writing((form, session) => {
    const key = keyOf(form);
    if (key === current) return handler(form, session);
    const known = sentUnder(key, session);
    const content = digest(form);
    if (known) {
      if (known.form !== content || fateOf(known).isEnded) refuseRepetition(known);
      return JSON.parse(known.reply);
    }
    const outer = current;
    if (!outer) {
      written = new Map();
      lastBefore = value('SELECT max(id) FROM rec') ?? 0;
    }
    current = key;
    try {
      const reply = handler(form, session);
      const { unitId } = session;
      run('INSERT INTO sent VALUES(?, ?, ?, ?)', key, unitId, content, JSON.stringify(reply));
      const records = JSON.stringify(leftBy(reply ?? {}));
      run('INSERT INTO savedRecords VALUES(?, ?, ?)', key, unitId, records);
      return reply;
    } finally {
      current = outer;
    }
  });
