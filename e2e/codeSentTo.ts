import { sentCode } from '../server/core/people/smsCodes';
import { expect } from './shop';

/** What stands in the message to a phone, once it has arrived. */
export async function codeSentTo(...phone: Parameters<typeof sentCode>) {
  await expect.poll(() => sentCode(...phone)).toBeTruthy();
  return String(sentCode(...phone));
}
