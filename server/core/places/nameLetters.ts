import type { Session } from '../people/session';
import { rows } from '../records/db';
import { annotate } from '../records/record';
import type { Kind } from '../records/recordFields';
import { initials } from './pinyin';

/** Fields by which a name is found, and where the name stands. */
const LETTERS: Record<string, string[]> = {
  namePy: ['userName', 'name'],
  namepy: ['codeName'],
  codepy: ['name'],
};

/** What such fields of a record hold by its names. */
export const nameLetters = (record: Readonly<Record<string, unknown>>): Record<string, string> =>
  Object.fromEntries(
    Object.entries(LETTERS).flatMap(([field, names]) => {
      const name = names.map((one) => record[one]).find(Boolean);
      return field in record && name ? [[field, initials(String(name))]] : [];
    }),
  );

const NAMED =
  "'dres_style', 'dres_style_class', 'sc_dict', 'sc_user_cust', 'sc_org_supp', 'hr_staff', 'shop'";

/** Names got letters with accents and large kana, which nobody types. Devices copy what changes. */
export function spellFormerNames() {
  for (const { id, kind, unitId, data } of rows<{
    id: number;
    kind: Kind;
    unitId: number;
    data: string;
  }>(`SELECT id, kind, unitId, data FROM rec WHERE kind IN (${NAMED})`)) {
    const record = JSON.parse(data);
    // Customers that came by their card had none.
    const letters = nameLetters(kind === 'sc_user_cust' ? { namePy: '', ...record } : record);
    const isOld = Object.entries(letters).some(([field, own]) => record[field] !== own);
    if (isOld) annotate(kind, id, letters, { unitId } as Session);
  }
}
