import type { Form } from '../people/session';

/** What a form says in the fields named. Whatever stands beside them isn't its to say. */
export function onlyFields(form: Form, names: string | string[]): Form {
  const known = Array.isArray(names) ? names : names.split(' ');
  return Object.fromEntries(Object.entries(form).filter(([name]) => known.includes(name)));
}
