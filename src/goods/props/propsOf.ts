import type { PriceRates } from '../prices/PriceRates';

/** The further settings of a unit or brand. */
export interface EntryProps extends PriceRates {
  /** "1" for the usual unit. */
  isDef?: string | number;
  rem?: string;
}

/** The further settings of a dictionary entry. */
export function propsOf<Props = EntryProps>({ props }: { props?: string }): Partial<Props> {
  try {
    return JSON.parse(props ?? '') ?? {};
  } catch {
    return {};
  }
}
