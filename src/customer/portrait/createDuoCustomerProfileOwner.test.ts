import { expect, test, vi } from 'vitest';
import type { CustomerItem } from '../CustomerItem';
import { isDuoProfileSelectionRejected } from '../duoProfileSelection';
import { createDuoCustomerProfileOwner } from './createDuoCustomerProfileOwner';

function openProfile() {
  const state = { isThere: true };
  return { state, owner: createDuoCustomerProfileOwner({ valid: () => state.isThere }) };
}

const customer = { id: 8 } as CustomerItem;

type Profile = ReturnType<typeof openProfile>;
type Choose = (customer?: CustomerItem) => unknown;

test.each<[string, (profile: Profile, choose: Choose) => void, boolean]>([
  ['is taken', () => undefined, true],
  [
    'after the profile has gone is refused',
    ({ state }) => Object.assign(state, { isThere: false }),
    false,
  ],
  [
    'while another one is asked for is refused',
    ({ owner }) => owner.beginSelection(vi.fn()),
    false,
  ],
  ['a second time is refused', (_profile, choose) => choose(customer), false],
])('a choice %s', (_what, happen, isTaken) => {
  const profile = openProfile();
  const take = vi.fn();
  const choose = profile.owner.beginSelection(take);
  happen(profile, choose);
  take.mockClear();
  expect(isDuoProfileSelectionRejected(choose(customer))).toBe(!isTaken);
  expect(take).toHaveBeenCalledTimes(Number(isTaken));
});
