import { COUNTRY, hasChinasCode } from '../../../src/core/texts/homeNumber';
import { Validators } from '../../../src/core/texts/Validators';
import { currencyOf } from '../places/currencies';
import { rows } from '../records/db';
import type { Session } from './session';

type Unit = Pick<Session, 'unitId'>;

export const realPhone = (typed: unknown) => Validators.getRealPhone(String(typed ?? ''));

/** A number as customers' files have it, however it was typed. */
export const plainNumber = (typed: unknown) => realPhone(typed).replace('+', '');

/** Where a country has a currency of its own, and the staff write their numbers without a code. */
const COUNTRY_OF: Record<string, string | undefined> = {
  HKD: '852',
  USD: '1',
  GBP: '44',
  JPY: '81',
  TWD: '886',
  RUB: '7',
  GEL: '995',
  MYR: '60',
  THB: '66',
  IDR: '62',
  KHR: '855',
};

/** The code of the country in which most of the staff have their numbers. */
function ownCountry(unit: Unit) {
  const staff = rows<{ mobile: unknown }>(
    `SELECT json_extract(data, '$.mobile') mobile FROM rec
     WHERE kind = 'hr_staff' AND flag = 1 AND unitId = ? ORDER BY id`,
    unit.unitId,
  );
  const counts = new Map<string, number>();
  for (const { mobile } of staff) {
    const number = realPhone(mobile);
    const code = Validators.isPhoneNumber(number) ? '86' : COUNTRY.exec(number)?.[1];
    if (code) counts.set(code, (counts.get(code) ?? 0) + 1);
  }
  const [most] = [...counts].sort(([, one], [, other]) => other - one);
  return most?.[0] ?? COUNTRY_OF[currencyOf(unit)?.abbr ?? ''] ?? '';
}

/** A number as somebody in this country means it: with the 1 of Americans, theirs are as long as Chinese ones. */
function meantIn(country: string, typed: unknown) {
  const number = realPhone(typed);
  if (country !== '1' || !Validators.isPhoneNumber(number)) return number;
  return `+${hasChinasCode(String(typed)) ? '86' : ''}${number}`;
}

/** The same for who types it in a shop, or on its pages. */
export const numberMeant = (typed: unknown, unit: Unit) => meantIn(ownCountry(unit), typed);

/**
 * Without the country's code, and without the 0 that stands before it at home; in Russia it is an 8. Numbers
 * from abroad keep their "+" where their digits alone would ring somebody else's phone at home.
 */
function shortest(typed: unknown, country: string) {
  const full = meantIn(country, typed);
  const number = full.replace('+', '');
  const isAbroad = full.startsWith('+') && !(country && full.startsWith(`+${country}`));
  if (isAbroad && (Validators.isPhoneNumber(number) || number.length <= 10)) return full;
  // Numbers of ten digits can begin like the code; where they have eight, it makes ten of them.
  const least = /^(4[57]|65)$/.test(country) ? 8 : 11 - country.length;
  const own = country ? number.replace(new RegExp(`^${country}(?=\\d{${least}})`), '') : number;
  return own.replace(country === '7' ? /^8(?=\d{10}$)/ : /^0+(?=\d{5})/, '');
}

/** Whether two numbers ring the same phone for whoever dials them in the shop. */
export function isSameNumber(one: unknown, other: unknown, unit: Unit) {
  const country = ownCountry(unit);
  return shortest(one, country) === shortest(other, country);
}

/** All that may stand in a file for a number. */
export function waysToWrite(typed: unknown, unit: Unit): string[] {
  if (!Validators.isAnyPhone(realPhone(typed))) return [String(typed)];
  const country = ownCountry(unit);
  const number = shortest(typed, country);
  if (number.startsWith('+')) return [number, number.replace('+', '00')];
  const before = ['', '+', '00', '0', country === '7' ? '8' : ''];
  if (country) before.push(country, `+${country}`, `00${country}`);
  return before
    .map((dialled) => dialled + number)
    .filter((written) => shortest(written, country) === number);
}
