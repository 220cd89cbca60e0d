import { operation, type Rows } from '../../net/operation';

export interface YearGoal {
  id: number;
  userName: string;
  shopId: number;
  /** The sum of the months; missing where none is set. */
  salesMoney?: number;
}

/** January to December; nothing where no goal is set. */
export type MonthGoals = (number | null)[];

const findYear = operation<Rows<YearGoal>>('vx-rofa-achieveGoal-findYear');
export interface SavedGoals {
  id?: number;
  ver?: number;
  months: MonthGoals;
}

const findMonth = operation<SavedGoals>('vx-rofa-achieveGoal-findMonth');
const save = operation<Pick<SavedGoals, 'id' | 'ver'>>('vx-rofa-achieveGoal-save');

/** What the staff are to sell. */
export const goalsApi = {
  async ofYear(year: number) {
    const { data } = await findYear({ year });
    return data.rows ?? [];
  },

  async ofMonths(userId: number, year: number) {
    const { data } = await findMonth({ userId, year });
    return data;
  },

  save: (userId: number, shopId: number, year: number, { months, ...seen }: SavedGoals) =>
    save({ jsonParam: { userId, shopId, year, months, seen } }),
};
