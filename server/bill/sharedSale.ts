import { shopParam } from '../core/params';
import type { Session } from '../core/people/session';
import { spread } from '../core/records/amounts';
import { roundMoney } from '../core/records/record';

/** Whether what several people sold together counts wholly for each of them. */
export const countsWhole = (session: Session) =>
  shopParam('seller_achieve_stat_full_bill', session) === '1';

/** Gives each of several people his part, or the whole to each of them. Nobody made half a bill. */
export function partsOf<Name extends string>(
  owners: number[],
  sums: Record<Name, number>,
  isWhole: boolean,
) {
  const names = Object.keys(sums) as Name[];
  const shares = names.map((name) =>
    isWhole || name === 'billNum'
      ? owners.map(() => sums[name])
      : spread(
          roundMoney(sums[name]),
          owners.map(() => 1),
        ),
  );
  return owners.map((id, index) => {
    const own = names.map((name, place) => [name, shares[place][index]]);
    return { id, ...(Object.fromEntries(own) as Record<Name, number>) };
  });
}

/** What counts for one of those who sold something together. */
export const partFor = <Name extends string>(
  staffId: number,
  ownerIds: string,
  sums: Record<Name, number>,
  isWhole: boolean,
) => partsOf(ownerIds.split(',').map(Number), sums, isWhole).find(({ id }) => id === staffId);
