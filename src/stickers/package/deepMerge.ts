type Plain = Record<string, unknown>;

const isRecord = (value: unknown): value is Plain =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** What a record says with another one laid over it. Whatever isn't a record replaces the former value whole. */
export function deepMerge<Base extends object>(base: Base, override?: object): Base {
  const merged = { ...base } as Plain;
  for (const [key, value] of Object.entries(override ?? {})) {
    if (value === undefined) continue;
    const former = merged[key];
    merged[key] = isRecord(former) && isRecord(value) ? deepMerge(former, value) : value;
  }
  return merged as Base;
}
