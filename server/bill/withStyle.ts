import type { Fields } from '../core/forms/form';
import type { Session } from '../core/people/session';
import type { Condition } from '../core/records/record';
import { stylesNamed } from '../goods/namedStyles';

type Lines = 'billDetails' | 'details';

const hasOneOf = (lines: Lines, styles: number[]): Condition => [
  `EXISTS (SELECT 1 FROM json_each(data, '$.${lines}') line
   WHERE json_extract(line.value, '$.tenantSpuId') IN (SELECT value FROM json_each(?)))`,
  JSON.stringify(styles),
];

/** Only records that have the style among their lines, where a list asks for one. */
export const withStyle =
  (lines: Lines) =>
  ({ tenantSpuId }: Fields<'tenantSpuId'>): Condition[] =>
    Number(tenantSpuId) > 0 ? [hasOneOf(lines, [Number(tenantSpuId)])] : [];

/** Records whose goods have the word in their code or name. */
export const withGoodsNamed =
  (lines: Lines) =>
  (word: string, session: Session): Condition[] => {
    const styles = stylesNamed(word, session);
    return styles.length ? [hasOneOf(lines, styles)] : [];
  };
