import { MOST_AMOUNT } from '../../../src/core/numbers/mostAmount';
import { type Form, refuse, type Session } from '../people/session';
import { rows } from '../records/db';

/** Less than the ledger notes is the rest that binary numbers leave. */
const LEAST = 1e-6;

/** What counts money, points, pieces or times; other numbers stand for records and moments. */
const AMOUNT =
  /(money|price\d?|num|score|balance|cost|cash|(?<!ac)count|quantity|times|limit|ratio|percentage)$/i;

/**
 * How many letters a text may have, by the name of its field, and whether it is one line. The fields of the
 * application take no more.
 */
const LENGTHS: [fields: RegExp, letters: number, isLine?: boolean][] = [
  [/(^|[a-z])(name|title)$/i, 200, true],
  [/^(code|barcode|unit|mobile|telephone|phone|\w*No)$/, 200, true],
  [/^(rem|remark|memo|\w*address|detailAddr)$/i, 256],
];
const SHORTEST = Math.min(...LENGTHS.map(([, letters]) => letters));

/** Descriptions, notices and templates. */
const LONGEST = 20_000;

/** Batches name thousands of records. */
const NAMES_RECORDS = /^[\d,a-f+-]*$/;

/** Templates are records written as text. */
function recordIn(text: string): Form | undefined {
  if (!/^[[{]/.test(text)) return;
  try {
    return JSON.parse(text);
  } catch {
    // Somebody's words begin like one.
  }
}

/** All texts of some part of a record that are longer than any field has to take, those within templates, too. */
function addTexts(part: unknown, found: Set<string>) {
  if (typeof part === 'string') {
    if (part.length <= SHORTEST && !part.includes('\n')) return;
    found.add(part);
    addTexts(recordIn(part), found);
  } else if (part && typeof part === 'object') {
    for (const own of Object.values(part)) addTexts(own, found);
  }
}

/** Whoever changes something else of a record needn't shorten what it has said for years. */
function storedTexts(form: Form, { unitId }: Session) {
  const found = new Set<string>();
  // Some forms name their record in a part, such as `main`.
  const { id } = [form, form.main, ...Object.values(form)].find((part) => Number(part?.id)) ?? {};
  if (!id) return found;
  for (const { data } of rows<{ data: string }>(
    `SELECT data FROM rec WHERE id = ?1 AND unitId = ?2
     UNION ALL SELECT data FROM line WHERE bill = ?1 AND unitId = ?2`,
    Number(id),
    unitId,
  ))
    addTexts(JSON.parse(data), found);
  return found;
}

function fitNumber(name: string, given: number | string) {
  const size = Math.abs(Number(given));
  if (size > MOST_AMOUNT && (AMOUNT.test(name) || size > Number.MAX_SAFE_INTEGER))
    refuse('金额或数量过大');
  return size && size < LEAST ? 0 : given;
}

/** Half of an emoji, which a full field has cut in two: no address takes it. */
const HALF_EMOJI = /\p{Surrogate}/gu;

function fitText(name: string, given: string, mayBeLong: (isFree: boolean) => boolean) {
  const text = given.replace(HALF_EMOJI, '');
  // A wholesaler's bill has tens of thousands of them.
  if (text.length <= SHORTEST && !text.includes('\n')) return text;
  const [, letters = LONGEST, isLine] = LENGTHS.find(([fields]) => fields.test(name)) ?? [];
  const fitting = isLine ? text.trim().replace(/\s*\n\s*/g, ' ') : text;
  const isShort = fitting.length <= letters;
  if (isShort || mayBeLong(letters === LONGEST)) return fitting;
  return refuse(`文字过长，最多${letters}个字`);
}

/** Gives what is to be saved the size that it can have, and refuses what nobody means. */
export function fitSizes(form: Form, session: Session) {
  let stored: Set<string> | undefined;
  const isStored = (text: string) => {
    stored ??= storedTexts(form, session);
    return stored.has(text);
  };
  const limit = (part: Form, outer: string) => {
    for (const [key, given] of Object.entries(part)) {
      const name = Array.isArray(part) ? outer : key;
      const isAmount = given && AMOUNT.test(name) && Number.isFinite(Number(given));
      if (typeof given === 'object' && given) limit(given, name);
      else if (typeof given === 'number' || isAmount) part[key] = fitNumber(name, given);
      else if (typeof given === 'string') {
        part[key] = fitText(name, given, (isFree) => {
          const record = isFree && recordIn(given);
          if (record) limit(record, name);
          return Boolean(record) || (isFree && NAMES_RECORDS.test(given)) || isStored(given);
        });
      }
    }
  };
  limit(form, '');
}
