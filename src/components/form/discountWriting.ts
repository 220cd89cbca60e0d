import { times } from '../../core/numbers/DecimalMath';
import { isChineseLocale } from '../../core/texts/i18n';
import {
  paidPercent,
  tenthsFromWritten,
  writtenPercent,
  writtenTenths,
} from '../../core/texts/writtenDiscount';

interface Writing {
  /** The percentage that is paid, as the field shows it, and back. */
  write: (paid: number | string) => string;
  read: (written: string) => string;
  unit: () => string;
}

const inPercent: Writing = { write: writtenPercent, read: paidPercent, unit: () => '%' };

const inTenths: Writing = {
  write: (paid) => (paid === '' ? '' : writtenTenths(String(times(paid, 0.1)))),
  read: (written) => (written ? String(times(tenthsFromWritten(written), 10)) : ''),
  unit: () => (isChineseLocale() ? '折' : '%'),
};

/** Coupons, offers and paid ranks are written in tenths by who counts so. */
export const discountWriting = (isInTenths?: boolean) => (isInTenths ? inTenths : inPercent);
