import type { Style } from './styleFilter';

/** The styles of suppliers that the shop's goods are: one for each who delivers them. */
export const originsOf = ({ chainSpuId, suppSpuId, otherOrigins = [] }: Partial<Style>) =>
  [chainSpuId, suppSpuId, ...(otherOrigins as number[])].map(Number).filter(Boolean);
