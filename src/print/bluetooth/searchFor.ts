import { timers } from '../../platform/timers';

const SEARCHES = 15;
const SEARCH_MS = 1000;

/** Looks for a device among those that are discovered, until about the sixteenth second. */
export async function searchFor<Device>(
  find: () => Device | undefined,
  discover: () => Promise<unknown>,
) {
  let failure: unknown;
  discover().catch((error) => {
    failure = error;
  });
  for (let search = 0; search < SEARCHES; search += 1) {
    await timers.sleep(SEARCH_MS);
    if (failure) throw failure;
    const found = find();
    if (found) return found;
  }
}
