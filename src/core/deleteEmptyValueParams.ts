import type { Json } from './Json';

/**
 * Takes what is empty out of the parameters of a list: 0 and false too, which lists read as "not
 * asked for". Objects and lists stay, and a list keeps its length. Gives back the same object.
 */
export function deleteEmptyValueParams<Params extends Json>(params: Params): Params {
  for (const key of Object.keys(params ?? {})) {
    const value = params[key];
    if (typeof value === 'object') deleteEmptyValueParams(value);
    else if (!value) delete params[key];
  }
  return params;
}
