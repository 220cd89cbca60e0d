import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Reply } from '../core/people/session';
import { otherParameters } from './exceptions';

/** `README.md` beside it says what the fields mean. */
interface Method {
  method: string;
  beside: string[];
  json: string[];
  either?: string[];
  always: string[];
  reply: string[];
  open?: 'request' | 'reply' | 'both';
}

/** A form as it travels, most of it in the text of its `jsonParam`. */
export type Sent = Readonly<Record<string, string>>;

interface Fault {
  text: string;
  /** It is among the exceptions. */
  isKnown: boolean;
}

/** What an answer keeps of a record: these fields with what is kept of each, or all of them. */
interface Kept {
  isWhole: boolean;
  fields: Map<string, Kept>;
}

const methods = new Map(
  readFileSync(join(__dirname, 'methods.jsonl'), 'utf8')
    .trim()
    .split('\n')
    .map((line): Method => JSON.parse(line))
    .map((one) => [one.method, one]),
);

/**
 * The form itself, what stands in all of them, and what only our own server understands: it keeps saves apart,
 * tells whether somebody acts on what he saw, and asks before it does what can't be undone.
 */
const ON_TOP = new Set([
  'apiKey',
  'consent',
  'hashKey',
  'jsonParam',
  'language',
  'moneyDay',
  'productCode',
  'securityCode',
  'seen',
  'sessionId',
  'ver',
  '_sec_keyVer',
  '_sec_token',
]);

/** Every list can be asked for by pages and with captions. */
const OF_EACH_LIST = ['pageNo', 'pageSize', 'wrapper'];

/** Promised, but not by every server: the words that found a row, and where an offer stands in time. */
const FROM_SOME = new Set(['matchedTokens', 'groupFlag']);

const firstName = (path: string) => path.replace(/^jsonParam\./, '').split(/[.[]/)[0];

function recordIn(text = '{}'): object {
  try {
    const record = JSON.parse(text);
    return record && !Array.isArray(record) && typeof record === 'object' ? record : {};
  } catch {
    // A bare id.
    return {};
  }
}

/** Parameters on the wrong side, and missing ones that every call has. What the contract doesn't know is ignored. */
function faultsOf(form: Sent): Fault[] {
  const contract = methods.get(form.apiKey);
  if (!contract || contract.open === 'request' || contract.open === 'both') return [];
  const { method, beside, json, either = [], always } = contract;
  const inner = recordIn(form.jsonParam);
  const [outside, inside, anywhere] = [beside, json, either].map(
    (paths) => new Set(paths.map(firstName)),
  );
  const misplaced = (sent: object, right: Set<string>, wrong: Set<string>) =>
    Object.keys(sent).filter(
      (name) => wrong.has(name) && !right.has(name) && !anywhere.has(name) && !ON_TOP.has(name),
    );
  const toPutBeside = misplaced(inner, inside, outside);
  const toPutInside = misplaced(form, outside, inside);
  const missing = always
    .filter((path) => !path.includes('[]'))
    .filter((path) => {
      const name = firstName(path);
      const isInside = path.startsWith('jsonParam.') || !outside.has(name);
      return !(name in (isInside ? inner : form)) && !(anywhere.has(name) && name in inner);
    })
    .map(firstName)
    .filter((name) => ![...toPutBeside, ...toPutInside, 'jsonParam'].includes(name));
  const faults = [
    ...toPutBeside.map((name) => [name, 'belongs beside jsonParam']),
    ...toPutInside.map((name) => [name, 'belongs into jsonParam']),
    ...missing.map((name) => [name, 'is missing']),
  ];
  return faults.map(([name, what]) => ({
    text: `${method}: ${name} ${what}`,
    isKnown: otherParameters.has(`${method} ${name}`),
  }));
}

function keptOf(paths: string[]) {
  const all: Kept = { isWhole: false, fields: new Map() };
  for (const path of paths) {
    let kept = all;
    // The rest of a record as it was loaded is all that it has.
    const names = path.replace('...loaded', '*').replaceAll('[]', '').replace(/^\./, '').split('.');
    for (const name of names) {
      if (name === '*') {
        kept.isWhole = true;
        break;
      }
      const next = kept.fields.get(name) ?? { isWhole: false, fields: new Map() };
      kept.fields.set(name, next);
      kept = next;
    }
  }
  return all;
}

function cut(record: unknown, kept: Kept, own: string[], left = new Set<string>()): unknown {
  if (Array.isArray(record)) return record.map((one) => cut(one, kept, own, left));
  if (record === null || typeof record !== 'object') return record;
  return Object.fromEntries(
    Object.entries(record).flatMap(([name, value]) => {
      const isOwn = own.includes(name);
      if (left.has(name) && !isOwn) return [];
      const inner = kept.fields.get(name);
      if (!inner) return kept.isWhole || isOwn ? [[name, value]] : [];
      return [[name, inner.fields.size ? cut(value, inner, own, left) : value]];
    }),
  );
}

/** An answer without whatever the contract doesn't promise, but for some of our own fields. */
function promisedOf({ apiKey, _sec_keyVer }: Sent, reply: Reply, own: string[]): Reply {
  const contract = methods.get(apiKey);
  if (!contract || contract.open === 'reply' || contract.open === 'both') return reply;
  // A bare value, or one that only the application can decipher.
  if (contract.reply.includes('(value)') || _sec_keyVer) return reply;
  return reply.code === 0
    ? { ...reply, data: cut(reply.data, keptOf(contract.reply), own, FROM_SOME) }
    : reply;
}

/** Fields that are records of their own travel as JSON text. */
function cutText(text: string, kept: Kept, own: string[]) {
  if (typeof text !== 'string' || !kept.fields.size || !/^[{[]/.test(text)) return text;
  return JSON.stringify(cut(JSON.parse(text), kept, own));
}

/** A form as another server reads it: without whatever the contract doesn't know. */
function readOf(form: Sent, ownFields: string[]): Sent {
  const contract = methods.get(form.apiKey);
  if (!contract || contract.open === 'request' || contract.open === 'both') return form;
  const { beside, json, either = [] } = contract;
  const own = [...ON_TOP, ...OF_EACH_LIST, ...ownFields];
  const { fields } = keptOf([...beside, ...either]);
  const read = Object.entries(form).flatMap(([name, text]) => {
    const kept = fields.get(name);
    if (kept) return [[name, cutText(text, kept, own)]];
    return own.includes(name) ? [[name, text]] : [];
  });
  return {
    ...Object.fromEntries(read),
    jsonParam: cutText(form.jsonParam, keptOf([...json, ...either]), own),
  };
}

interface Options {
  tell: (fault: Fault) => void;
  /** Fields that only our own server sends, and that the answer keeps. */
  ownFields?: string[];
}

/** Lets our server answer as one that knows no more than the contract, and refuses what such a one can't read. */
export function byContract(
  form: Sent,
  answer: (read: Sent) => Reply,
  { tell, ownFields = [] }: Options,
): Reply {
  const faults = faultsOf(form);
  for (const fault of faults) tell(fault);
  const refused = faults.filter(({ isKnown }) => !isKnown);
  if (refused.length) {
    return { code: -1, msg: refused.map(({ text }) => text).join('\n'), data: null };
  }
  const { shopTime, ...reply } = answer(readOf(form, ownFields));
  const promised = promisedOf(form, reply, ownFields);
  return ownFields.includes('shopTime') ? { ...promised, shopTime } : promised;
}
