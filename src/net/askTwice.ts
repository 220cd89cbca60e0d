import { isRefusal } from './isRefusal';

/** For readings on which it depends what somebody pays or gets: one lost answer changes nothing. */
export async function askTwice<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  try {
    return await ask();
  } catch (error) {
    if (isRefusal(error)) throw error;
    return ask();
  }
}
