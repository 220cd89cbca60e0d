import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import type { PriceType } from '../../goods/prices/PriceTypeStore';

export const priceKeyOf = ({ codeValue }: Pick<PriceType, 'codeValue'>) =>
  `stdprice${codeValue}` as const;

/** The sale prices that the user may set. */
export const salePriceTypes = () =>
  stores.priceTypeStore.availablePriceList.filter((type) =>
    PermissionSvc.hasPermission(Features.goods[priceKeyOf(type) as 'stdprice1']),
  );

/** Their names on goods and lines. */
export const editablePriceNames = () => salePriceTypes().map(priceKeyOf);

export function pricesIn(fields: Record<string, unknown>): Record<string, number | undefined> {
  const names = editablePriceNames().filter((name) => fields[name] !== undefined);
  return Object.fromEntries(names.map((name) => [name, Number(fields[name])]));
}
