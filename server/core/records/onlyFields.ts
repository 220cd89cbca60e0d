import type { Fields } from '../forms/form';
import type { Words } from './recordFields';

/** What a form says in the fields named. Whatever stands beside them isn't its to say. */
export function onlyFields<Names extends string>(
  form: object,
  names: Names | Names[],
): Fields<Words<Names>> {
  const known: string[] = Array.isArray(names) ? names : names.split(' ');
  const kept = Object.entries(form).filter(([name]) => known.includes(name));
  return Object.fromEntries(kept) as Fields<Words<Names>>;
}
