/*
 * Asks for parameters by owner and merges questions of the same moment. The first question waits
 * for a microtask; those that come until then add their codes to its list and share its promise.
 * An answer can therefore hold codes that a caller never asked for.
 */
import type { ServerResponse } from '../../net/NetClient';
import { operation } from '../../net/operation';
import { ParameterOwner } from './parameters';

export interface Asked {
  ownerId: number | string;
  /** Joined by ",". */
  codes: string;
}

type ParameterAnswer = ServerResponse<Record<string, string>>;

const getValues = operation<Record<string, string>>('vx-config-param-getParamVals');

/** Questions that are asked at the same time about one owner are one. */
const asked = new Map<string, { codes: string[]; answer: Promise<ParameterAnswer> }>();

function load(owner: ParameterOwner, domainKind: string, { codes, ...params }: Asked) {
  const fields = { ownerKind: ParameterOwner[owner], domainKind, ...params };
  // Kind, domain and id must all agree for questions to be merged. The id keeps its type, so 9 and
  // "9" count as two owners.
  const key = JSON.stringify(fields);
  const others = asked.get(key);
  if (others) {
    others.codes.push(codes);
    return others.answer;
  }
  const all = [codes];
  const answer = Promise.resolve().then(() => {
    // Removed before the codes are joined: a later question then starts its own request instead of
    // joining a list already sent. "a,b" and "b,c" go out as "a,b,c".
    asked.delete(key);
    const unique = [...new Set(all.join().split(','))].join();
    return getValues({ ...fields, codes: unique });
  });
  asked.set(key, { codes: all, answer });
  return answer;
}

/** Parameters by their owner. */
export const ParameterSvc = {
  ofSystem: (codes: string) => load('system', 'system', { ownerId: '0', codes }),
  ofTenant: (params: Asked, domainKind = 'business') => load('tenant', domainKind, params),
  ofUnit: (params: Asked) => load('unit', 'business', params),
  ofShop: (params: Asked) => load('shop', 'business', params),
  ofRole: (params: Asked) => load('role', 'role', params),
  ofUser: (params: Asked, domainKind = 'personal') => load('user', domainKind, params),
  save: operation('vx-config-saveSystemParam'),
};
