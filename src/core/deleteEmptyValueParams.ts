/**
 * Takes what is empty out of the parameters of a list: 0 and false too, which lists read as "not
 * asked for". Objects and lists stay, and a list keeps its length. Gives back the same object.
 */
export function deleteEmptyValueParams<Params extends object | null>(params: Params): Params {
  for (const [key, value] of Object.entries(params ?? {})) {
    if (typeof value === 'object') deleteEmptyValueParams(value);
    else if (!value) Reflect.deleteProperty(params as object, key);
  }
  return params;
}
