import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { type Form, refuse } from './session';

/**
 * Refuses what its sender may not expect, until he sends it again with the very words to which he
 * agreed: nothing else has come to it meanwhile.
 */
export function askFirst(warnings: string[], { consent }: Form) {
  const question = [...warnings, '是否继续？'].join('\n');
  if (warnings.length && consent !== question) refuse(question, NEEDS_CONSENT);
}
