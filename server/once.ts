import { createHash } from 'node:crypto';
import { row, run } from './db';
import { type Form, type Handler, refuse } from './session';

/** A repetition may come with another code from the customer's phone. */
const NOT_COMPARED = ['wrapper', 'verifyCode'];

/** A suspended bill and what becomes of it, or an edited one, may keep the key of the first save. */
function keyOf({ hashKey, main, isPend }: Form) {
  const key = hashKey || main?.hashKey || main?.hashkey;
  return key
    ? [key, main?.id, main?.ver, Number(isPend) === 1 && 'pend'].filter(Boolean).join()
    : '';
}

function digest(form: Form) {
  const compared = Object.entries(form).filter(([name]) => !NOT_COMPARED.includes(name));
  return createHash('sha256').update(JSON.stringify(compared)).digest('base64');
}

/**
 * Stores a form once, however often it arrives: a repetition gets the first answer. The first form of
 * a key counts; after a refusal the key is free again, because nothing of the request stays.
 */
export const once =
  (handler: Handler): Handler =>
  (form, session) => {
    const key = keyOf(form);
    if (!key) return handler(form, session);
    const known = row<{ form: string; reply: string }>(
      'SELECT form, reply FROM sent WHERE key = ? AND unitId = ?',
      key,
      session.unitId,
    );
    const content = digest(form);
    if (known) {
      if (known.form !== content) refuse('此单据已保存，请勿重复提交');
      return JSON.parse(known.reply);
    }
    const reply = handler(form, session);
    run('INSERT INTO sent VALUES(?, ?, ?, ?)', key, session.unitId, content, JSON.stringify(reply));
    return reply;
  };
