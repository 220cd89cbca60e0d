import type { Reply } from '../core/people/session';
import { byContract, type Sent } from './contract';
import { ownFields } from './exceptions';

/** `vitest.setup.ts` fills it in, and lets forms that were refused fail the test: browser tests come here too. */
export const testContract = { file: '', test: '', refused: [] as string[] };

/** In tests of `src` our server knows no more than the contract. */
export function answerInTest(form: Sent, answer: (read: Sent) => Reply): Reply {
  const running = `${testContract.file}: ${testContract.test}`;
  return byContract(form, answer, {
    tell: ({ text, isKnown }) => isKnown || testContract.refused.push(text),
    ownFields: ownFields.flatMap(([test, ...fields]) => (running.includes(test) ? fields : [])),
  });
}
