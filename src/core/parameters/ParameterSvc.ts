import type { Params, ServerResponse } from '../../net/NetClient';
import { operation } from '../../net/operation';
import type { Json } from '../Json';
import { ParameterOwner } from './parameters';

type ParameterAnswer = ServerResponse<Record<string, string>>;

const getValues = operation<Record<string, string>>('vx-config-param-getParamVals');

/** Questions that are asked at the same time about one owner are one. */
const asked = new Map<string, { codes: string[]; answer: Promise<ParameterAnswer> }>();

function load(owner: ParameterOwner, domainKind: string, { codes, ...params }: Params) {
  const fields = { ownerKind: ParameterOwner[owner], domainKind, ...params };
  const key = JSON.stringify(fields);
  const others = asked.get(key);
  if (others) {
    others.codes.push(codes);
    return others.answer;
  }
  const all = [codes];
  const answer = Promise.resolve().then(() => {
    asked.delete(key);
    const unique = [...new Set(all.join().split(','))].join();
    return getValues({ ...fields, codes: unique });
  });
  asked.set(key, { codes: all, answer });
  return answer;
}

/** Parameters by their owner; `codes` are joined by ",". */
export const ParameterSvc = {
  ofSystem: (codes: string) => load('system', 'system', { ownerId: '0', codes }),
  ofTenant: (params: Params, domainKind = 'business') => load('tenant', domainKind, params),
  ofUnit: (params: Params) => load('unit', 'business', params),
  ofShop: (params: Params) => load('shop', 'business', params),
  ofRole: (params: Params) => load('role', 'role', params),
  ofUser: (params: Params, domainKind = 'personal') => load('user', domainKind, params),
  save: operation<Json>('vx-config-saveSystemParam'),
};
