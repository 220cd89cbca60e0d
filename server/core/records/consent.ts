import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import type { Fields } from '../forms/form';
import { refuse } from '../people/session';
import { sayWhy } from '../texts/say';

/**
 * Refuses what its sender may not expect, until he sends it again with the very words to which he
 * agreed: nothing else has come to it meanwhile.
 */
export function askFirst(warnings: string[], { consent }: Fields<'consent'>) {
  const question = [...warnings, '是否继续？'].join('\n');
  // He agrees in the language in which he was asked.
  const isAgreed = consent === question || consent === sayWhy(question);
  if (warnings.length && !isAgreed) refuse(question, NEEDS_CONSENT);
}
