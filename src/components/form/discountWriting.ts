import { times } from '../../core/numbers/DecimalMath';
import { isChineseLocale } from '../../core/texts/i18n';
import {
  paidPercent,
  tenthsFromWritten,
  typedUnit,
  writtenPercent,
  writtenTenths,
} from '../../core/texts/writtenDiscount';

interface Writing {
  /** The percentage that is paid, as the field shows it, and back. */
  write: (paid: number | string) => string;
  read: (written: string) => string;
  /** Behind what is being typed, or else behind what the field shows. */
  unit: (typed?: string) => string;
}

const inPercent: Writing = { write: writtenPercent, read: paidPercent, unit: typedUnit };

const inTenths: Writing = {
  write: (paid) => (paid === '' ? '' : writtenTenths(String(times(paid, 0.1)))),
  read: (written) => (written ? String(times(tenthsFromWritten(written), 10)) : ''),
  unit: () => (isChineseLocale() ? '折' : '%'),
};

/** Coupons, offers and paid ranks are written in tenths by who counts so. */
export const discountWriting = (isInTenths?: boolean) => (isInTenths ? inTenths : inPercent);
