import { captureSession } from '../loading/captureSession';
import { ParameterSvc } from './ParameterSvc';
import { changeParameters, groupsWith, PARAMETER_GROUPS } from './parameterGroups';
import { type ParameterCode, ParameterOwner } from './parameters';

export type ParameterValue = boolean | number | string | object;

/** As the server keeps it. */
export function parameterText(value: ParameterValue) {
  if (typeof value === 'object') return JSON.stringify(value);
  return String(typeof value === 'boolean' ? Number(value) : value);
}

/**
 * Saves parameters of one owner together. Once the server has them, the common store follows, its
 * map and its fields, and so does the next start.
 */
export async function saveParameters(values: Partial<Record<ParameterCode, ParameterValue>>) {
  const texts = Object.fromEntries(
    Object.entries(values).map(([code, value]) => [code, parameterText(value)]),
  );
  const isSameSession = captureSession();
  const [group] = groupsWith(Object.keys(texts)[0]);
  const { owner, ownerId, domainKind } = PARAMETER_GROUPS[group];
  const entry = { domainKind, ownerId: ownerId() };
  const data = Object.entries(texts).map(([code, val]) => ({ code, val, ...entry }));
  await ParameterSvc.save({ jsonParam: { ownerKind: ParameterOwner[owner], data } });
  if (isSameSession()) await changeParameters(group, texts);
}

/** The same for one: `saveParameter('sales_use_lastsaleprice', true)`. */
export const saveParameter = (code: ParameterCode, value: ParameterValue) =>
  saveParameters({ [code]: value });
