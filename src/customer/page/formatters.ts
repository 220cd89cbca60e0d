import { divide, round } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { Validators } from '../../core/texts/Validators';
import { discountFault } from '../discountFault';
import { openingFault } from '../openingFault';
import { savedNumber } from '../savedNumber';
import type { Formatted } from './ConfigItem';

const LEAST_DECIMALS = 2;

export function formatPhone(text: string): Formatted {
  const phone = savedNumber(text);
  if (phone && !Validators.isAnyPhone(phone)) return { message: t('inputLegalPhoneNum') };
  return { value: phone, paramValue: phone };
}

const fixed = (text: string) => String(round(text, stores.commonStore.priceScale));

const EMPTY = { value: '', paramValue: 0 };

export function formatPoints(text: string): Formatted {
  if (!text) return EMPTY;
  if (!NumberUtl.isNumber(text) || Number(text) < 0) return { message: t('inputLargeZeroValue') };
  return { value: fixed(text), paramValue: fixed(text) };
}

export function formatBalance(text: string): Formatted {
  if (!text) return EMPTY;
  if (!NumberUtl.isNumber(text)) return { message: t('startBalanceMustBeValue') };
  return { value: fixed(text), paramValue: fixed(text) };
}

export function formatOpening(text: string): Formatted {
  const message = openingFault(text);
  return message ? { message: t(message) } : formatBalance(text);
}

/** Typed in percent, kept as a fraction with at least two decimals: 85 is 0.85 in every shop. */
export function formatDiscount(text: string): Formatted {
  if (!text) return EMPTY;
  if (!NumberUtl.isNumber(text)) return { message: t('cusDisMustNum') };
  const message = discountFault(text);
  if (message) return { message };
  const decimals = Math.max(stores.commonStore.priceScale, LEAST_DECIMALS);
  return { value: String(round(text, 0)), paramValue: round(divide(text, 100), decimals) };
}
