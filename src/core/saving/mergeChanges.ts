type Plain = Record<string, unknown>;

export interface Merged<Form> {
  form: Form;
  /** The fields that only others have changed. */
  theirs: string[];
  /** The fields that both have changed to something else. */
  both: string[];
}

const isPlain = (value: unknown): value is Plain =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const textOf = (value: unknown) =>
  typeof value === 'object' && value ? JSON.stringify(value) : String(value ?? '');

const isSame = (a: unknown, b: unknown) => textOf(a) === textOf(b);

/** What tells the rows of a list apart. Where nothing does, the list is one value. */
const ROW_KEYS = ['propTypeId', 'tenantSpuId', 'spuId', 'colorId', 'sizeId', 'shopIds', 'colAlias'];

function rowKey(row: unknown) {
  if (!isPlain(row)) return textOf(row);
  const names = row.id ? ['id'] : ROW_KEYS.filter((name) => row[name] !== undefined);
  return names.map((name) => row[name]).join();
}

function byKey(rows: readonly unknown[]) {
  const found = new Map(rows.map((row) => [rowKey(row), row]));
  return found.size === rows.length && !found.has('') ? found : undefined;
}

/** Codes that stand in one text, such as the colours of a style. */
const isCodeList = (field: string) => /(Ids|docId)$/.test(field);

const codesIn = (text: unknown) => textOf(text).split(',').filter(Boolean);

function parsed(text: unknown) {
  if (typeof text !== 'string' || !text.startsWith('{')) return undefined;
  try {
    return JSON.parse(text) as Plain;
  } catch {
    // A remark may begin like that too.
    return undefined;
  }
}

/**
 * Lays what was typed over a record as it is now. `before` is what the user saw when he began. Where both
 * changed the same, his own counts, or that of the others.
 */
export function mergeChanges<Form extends object>(
  before: Form,
  typed: Form,
  now: Form,
  preferred: 'typed' | 'now' = 'typed',
): Merged<Form> {
  const theirs = new Set<string>();
  const both = new Set<string>();

  function clash(field: string, mine: unknown, other: unknown) {
    both.add(field);
    return preferred === 'typed' ? mine : other;
  }

  function mergeFields(old: Plain, mine: Plain, other: Plain) {
    const names = new Set([...Object.keys(other), ...Object.keys(mine)]);
    const fields = [...names].map((name) => [
      name,
      merge(name, old[name], mine[name], other[name]),
    ]);
    return Object.fromEntries(fields.filter(([, value]) => value !== undefined)) as Plain;
  }

  function mergeRows(field: string, old: unknown[], mine: unknown[], other: unknown[]) {
    const [known, typedRows, nowRows] = [old, mine, other].map(byKey);
    if (!known || !typedRows || !nowRows) return clash(field, mine, other);
    const keys = new Set([...typedRows.keys(), ...nowRows.keys()]);
    return [...keys].flatMap((key) => {
      const row = merge(field, known.get(key), typedRows.get(key), nowRows.get(key));
      return row === undefined ? [] : [row];
    });
  }

  function merge(field: string, old: unknown, mine: unknown, other: unknown): unknown {
    if (isSame(mine, other)) return mine;
    if (isPlain(mine) && isPlain(other)) return mergeFields(isPlain(old) ? old : {}, mine, other);
    const [mineIn, otherIn] = [parsed(mine), parsed(other)];
    if (mineIn && otherIn) return JSON.stringify(mergeFields(parsed(old) ?? {}, mineIn, otherIn));
    if (isSame(mine, old)) {
      theirs.add(field);
      return other;
    }
    if (isSame(other, old)) return mine;
    if (Array.isArray(mine) && Array.isArray(other)) {
      return mergeRows(field, Array.isArray(old) ? old : [], mine, other);
    }
    if (!isCodeList(field)) return clash(field, mine, other);
    return (mergeRows(field, codesIn(old), codesIn(mine), codesIn(other)) as string[]).join();
  }

  const form = mergeFields(before as Plain, typed as Plain, now as Plain) as Form;
  return { form, theirs: [...theirs], both: [...both] };
}
