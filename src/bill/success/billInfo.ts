import type { BillInfoItem } from './BillSuccessStore';

/** One row of a success page; what isn't known stays empty. */
export const billInfo = (title: string, value?: string | number): BillInfoItem => ({
  title,
  value: String(value ?? ''),
});
