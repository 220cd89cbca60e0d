import { sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { bound, IN_SCOPE, type Scope } from '../core/records/reportScope';
import { allStyles } from '../goods/styleFilter';

/** How many pieces were sold before anybody said what they cost: all that they brought counts as profit. */
export function soldWithoutCost(scope: Scope) {
  const styles = allStyles(scope.session);
  const sold = rows<{ id: number; num: number }>(
    `SELECT tenantSpuId id, sum(num) num FROM soldLine WHERE ${IN_SCOPE} AND cost = 0 GROUP BY tenantSpuId`,
    ...bound(scope),
  );
  const goods = sold.filter(({ id }) => styles.has(id) && !styles.get(id)?.servFlag);
  return Math.max(0, sum(goods.map(({ num }) => num))) || undefined;
}
