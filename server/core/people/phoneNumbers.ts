import { COUNTRY, hasChinasCode } from '../../../src/core/texts/homeNumber';
import { Validators } from '../../../src/core/texts/Validators';
import { currencyOf } from '../places/currencies';
import { rows } from '../records/db';
import type { Session } from './session';

type Unit = Pick<Session, 'unitId'>;

export const realPhone = (typed: unknown) => Validators.getRealPhone(String(typed ?? ''));

/** A number as customers' files have it, however it was typed. */
export const plainNumber = (typed: unknown) => realPhone(typed).replace('+', '');

/** The code of each country that has a currency of its own, where the staff write their numbers without one. */
const COUNTRIES = `AED 971 AFN 93 ALL 355 AMD 374 AOA 244 ARS 54 AUD 61 AWG 297 AZN 994 BAM 387 BBD 1 BDT 880 BGN 359
  BHD 973 BIF 257 BMD 1 BND 673 BOB 591 BRL 55 BSD 1 BTN 975 BWP 267 BYN 375 BZD 501 CAD 1 CDF 243 CHF 41 CLP 56 COP 57
  CRC 506 CUP 53 CVE 238 CZK 420 DJF 253 DKK 45 DOP 1 DZD 213 EGP 20 ERN 291 ETB 251 FJD 679 FKP 500 GBP 44 GEL 995
  GHS 233 GIP 350 GMD 220 GNF 224 GTQ 502 GYD 592 HKD 852 HNL 504 HTG 509 HUF 36 IDR 62 ILS 972 INR 91 IQD 964 IRR 98
  ISK 354 JMD 1 JOD 962 JPY 81 KES 254 KGS 996 KHR 855 KMF 269 KPW 850 KRW 82 KWD 965 KYD 1 KZT 7 LAK 856 LBP 961 LKR 94
  LRD 231 LSL 266 LYD 218 MAD 212 MDL 373 MGA 261 MKD 389 MMK 95 MNT 976 MOP 853 MRU 222 MUR 230 MVR 960 MWK 265 MXN 52
  MYR 60 MZN 258 NAD 264 NGN 234 NIO 505 NOK 47 NPR 977 NZD 64 OMR 968 PAB 507 PEN 51 PGK 675 PHP 63 PKR 92 PLN 48
  PYG 595 QAR 974 RON 40 RSD 381 RUB 7 RWF 250 SAR 966 SBD 677 SCR 248 SDG 249 SEK 46 SGD 65 SHP 290 SLE 232 SOS 252
  SRD 597 SSP 211 STN 239 SYP 963 SZL 268 THB 66 TJS 992 TMT 993 TND 216 TOP 676 TRY 90 TTD 1 TWD 886 TZS 255 UAH 380
  UGX 256 USD 1 UYU 598 UZS 998 VES 58 VND 84 VUV 678 WST 685 XCD 1 YER 967 ZAR 27 ZMW 260`;
const countryOf = (currency: string) => new RegExp(`${currency} (\\d+)`).exec(COUNTRIES)?.[1] ?? '';

/** What people at home dial before a number, where it is no 0. */
const DIALLED_FIRST: Record<string, string | undefined> = { 7: '8', 36: '06', 375: '80' };

/** How long numbers are at least, where that isn't ten digits for America and nine for others. */
const LEAST_DIGITS: Record<string, number | undefined> = {
  45: 8,
  47: 8,
  53: 8,
  55: 10,
  64: 8,
  65: 8,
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
  return most?.[0] ?? countryOf(currencyOf(unit).abbr);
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
 * Without the country's code, and without what people at home dial first. Numbers from abroad keep their "+" where
 * their digits alone would ring somebody else's phone at home.
 */
function shortest(typed: unknown, country: string) {
  const full = meantIn(country, typed);
  const number = full.replace('+', '');
  const isAbroad = full.startsWith('+') && !(country && full.startsWith(`+${country}`));
  if (isAbroad && (Validators.isPhoneNumber(number) || number.length <= 10)) return full;
  // Numbers at home can begin like the code: then they are shorter than one behind it.
  const least = country.length === 3 ? 7 : (LEAST_DIGITS[country] ?? 11 - country.length);
  const own = country ? number.replace(new RegExp(`^${country}(?=\\d{${least}})`), '') : number;
  const first = DIALLED_FIRST[country];
  if (first && own.length === 11 && own.startsWith(first)) return own.slice(first.length);
  return own.replace(/^0+(?=\d{5})/, '');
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
  const before = ['', '+', '00', '0', DIALLED_FIRST[country] ?? ''];
  if (country) before.push(country, `+${country}`, `00${country}`);
  return before
    .map((dialled) => dialled + number)
    .filter((written) => shortest(written, country) === number);
}
