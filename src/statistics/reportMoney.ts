import { seesCosts } from '../core/rights/seesCosts';
import { moneyText } from '../core/texts/moneyText';

/** Money in a report, where a figure that the answer lacks is 0. */
export const reportMoney = (money: unknown) => moneyText(Number(money) || 0);

export const HIDDEN_COST = '******';

/** What goods cost, for whoever may know it. */
export const costText = (cost: unknown) =>
  cost === undefined || !seesCosts() ? HIDDEN_COST : reportMoney(cost);
