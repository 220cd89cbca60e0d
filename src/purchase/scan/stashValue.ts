import { isObservableArray, isObservableMap, isObservableSet } from 'mobx';
import type { Json } from '../../core/Json';

const MAP = 'ScanStorageStashMap';
const SET = 'ScanStorageStashSet';

const fieldsOf = (value: object, change: (field: Json) => Json) =>
  Object.fromEntries(Object.entries(value).map(([name, field]) => [name, change(field)]));

/** Maps and sets as plain objects, so that they outlive the application. */
export function serializeScanStorageStashValue(value: Json): Json {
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

export function restoreScanStorageStashValue(value: Json): Json {
  const decode = restoreScanStorageStashValue;
  if (!value || typeof value !== 'object' || value instanceof Map || value instanceof Set)
    return value;
  if (Array.isArray(value)) return value.map(decode);
  if (value.__stashType === MAP) {
    return new Map((value.entries ?? []).map(([key, one]: [Json, Json]) => [key, decode(one)]));
  }
  if (value.__stashType === SET) return new Set((value.values ?? []).map(decode));
  return fieldsOf(value, decode);
}
