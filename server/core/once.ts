import { createHash } from 'node:crypto';
import { ALREADY_SAVED } from '../../src/net/alreadySaved';
import { row, run } from './db';
import { type Form, type Handler, refuse, type Session, writing } from './session';

/** What a repetition may have learnt meanwhile without being another form. */
const NOT_COMPARED = [
  'wrapper',
  'verifyCode',
  'securityCode',
  'consent',
  'billedCashAmount',
  'givesAgain',
];

/** What is edited may keep the key of the first save. */
function keyOf({ hashKey, main, id = main?.id, ver = main?.ver }: Form) {
  const key = hashKey || main?.hashKey || main?.hashkey || refuse('保存请求缺少 hashKey');
  return [key, id, ver].filter(Boolean).join();
}

const sentUnder = (key: string, { unitId }: Session) =>
  row<{ form: string; reply: string }>(
    'SELECT form, reply FROM sent WHERE key = ? AND unitId = ?',
    key,
    unitId,
  );

/** The caller never heard of its first save, so it learns what became of it. */
function refuseRepetition(reply: string): never {
  const data = JSON.parse(reply);
  refuse(`单据${data.billNo ?? ''}已保存，请勿重复提交`, ALREADY_SAVED, { data });
}

/** Whether something was saved under the form's key, for this version of its record. */
export const wasSent = (form: Form, session: Session) =>
  Boolean((form.hashKey || form.main?.hashKey) && sentUnder(keyOf(form), session));

/** Refuses a form whose key stands for something that is saved. */
export function refuseIfSent(form: Form, session: Session) {
  const known = sentUnder(keyOf(form), session);
  if (known) refuseRepetition(known.reply);
}

/** The answer to a save that its sender never got; nothing where none was saved under the key. */
export const findAnswer: Handler = ({ hashKey, id, ver }, session) => {
  const known = hashKey && sentUnder(keyOf({ main: { hashKey, id, ver } }), session);
  return known ? { isSaved: 1, ...JSON.parse(known.reply) } : {};
};

/**
 * Whether the record was made by the first try of this very save. Its answer got lost, so the second
 * try goes over it, and is nevertheless no change of something that was there before.
 */
export const wasMadeBy = ({ hashKey }: Form, id: number, session: Session) =>
  (findAnswer({ hashKey }, session) as Form).val === id;

function digest(form: Form) {
  const compared = Object.entries(form).filter(([name]) => !NOT_COMPARED.includes(name));
  return createHash('sha256').update(JSON.stringify(compared)).digest('base64');
}

/** The save that is being done: its handler may consist of others that are done once by themselves. */
let current = '';

/**
 * For whatever makes a record, moves goods, money or points, or changes many: does the work once,
 * however often the form arrives, and gives a repetition the first answer. The first form of a key
 * counts; after a refusal the key is free again, because nothing of the request stays.
 */
export const once = (handler: Handler): Handler =>
  writing((form, session) => {
    const key = keyOf(form);
    if (key === current) return handler(form, session);
    const known = sentUnder(key, session);
    const content = digest(form);
    if (known) {
      if (known.form !== content) refuseRepetition(known.reply);
      return JSON.parse(known.reply);
    }
    const outer = current;
    current = key;
    try {
      const reply = handler(form, session);
      run(
        'INSERT INTO sent VALUES(?, ?, ?, ?)',
        key,
        session.unitId,
        content,
        JSON.stringify(reply),
      );
      return reply;
    } finally {
      current = outer;
    }
  });
