import { isObservableArray, isObservableMap, isObservableSet } from 'mobx';

const MAP = 'ScanStorageStashMap';
const SET = 'ScanStorageStashSet';

/** A map out of a draft: it fits those of the page, whatever each of them holds. */
export type StashedMap = Map<string, never>;

/** A map or a set as it is stored. */
interface Stashed {
  __stashType?: string;
  entries?: [unknown, unknown][];
  values?: unknown[];
}

const fieldsOf = (value: object, change: (field: unknown) => unknown) =>
  Object.fromEntries(Object.entries(value).map(([name, field]) => [name, change(field)]));

/** Maps and sets as plain objects, so that they outlive the application. */
export function serializeScanStorageStashValue(value: unknown): unknown {
  const encode = serializeScanStorageStashValue;
  if (Array.isArray(value) || isObservableArray(value)) return value.map(encode);
  if (value instanceof Map || isObservableMap(value)) {
    const entries = [...value].map(([key, one]) => [key, encode(one)]);
    return { __stashType: MAP, entries };
  }
  if (value instanceof Set || isObservableSet(value)) {
    return { __stashType: SET, values: [...value].map(encode) };
  }
  return value && typeof value === 'object' ? fieldsOf(value, encode) : value;
}

export function restoreScanStorageStashValue(value: unknown): unknown {
  const decode = restoreScanStorageStashValue;
  if (!value || typeof value !== 'object' || value instanceof Map || value instanceof Set)
    return value;
  if (Array.isArray(value)) return value.map(decode);
  const { __stashType: type, entries = [], values = [] } = value as Stashed;
  if (type === MAP) return new Map(entries.map(([key, one]) => [key, decode(one)]));
  if (type === SET) return new Set(values.map(decode));
  return fieldsOf(value, decode);
}
