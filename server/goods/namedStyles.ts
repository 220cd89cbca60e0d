import { searchFor } from '../../src/core/texts/searchable';
import type { Fields } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { allStyles } from './styleFilter';

/** A style by its id, with its texts; and whether the words that are searched for stand in them. */
export function namedStyles({ searchToken }: Fields<'searchToken'>, session: Session) {
  const styles = allStyles(session);
  const says = searchFor(searchToken);
  const nameOf = (id: number) => {
    const { code = '', name = '', docId, flag } = styles.get(id) ?? {};
    return { code, name, docId, flag };
  };
  const isFound = (id: number) => {
    const { code, name } = nameOf(id);
    return says(code, name);
  };
  return { nameOf, isFound };
}

/** The ids of all styles whose code or name has the word in it. */
export function stylesNamed(word: string, session: Session) {
  const { isFound } = namedStyles({ searchToken: word }, session);
  return [...allStyles(session).keys()].filter(isFound);
}
