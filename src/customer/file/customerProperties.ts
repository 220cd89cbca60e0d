import { type LunarDate, lunarCalendar } from '../../components/picker/lunarCalendar';
import { DateUtl } from '../../core/numbers/DateUtl';
import { isChineseLocale, type TextKey, t } from '../../core/texts/i18n';
import { bracketed } from '../../core/texts/punctuation';

/** Which properties the shop shows of its customers and their families. */
export interface CustomerViewConfig {
  /** It says so of the sizes too; otherwise all of these are shown. */
  support?: boolean;
  selfView?: {
    /** The keys of what is shown, separated by commas. */
    tds?: string;
    /** The shop's own properties, as JSON. */
    options?: string;
  };
}

export interface CustomerProperty {
  key: string;
  name: string;
  unitName: string;
}

interface OwnProperty {
  name: string;
  caption: string;
  unit?: string;
}

/** Sizes that every customer can have; they are fields of his record, and numbers. */
export const customerBuiltInExtraProps = [
  'bodyHeight',
  'bodyWeight',
  'bodyBust',
  'bodyWaistline',
  'bodyHips',
  'footSizeId',
] as const satisfies TextKey[];

export type BodySize = (typeof customerBuiltInExtraProps)[number];

export type BodySizes = { [size in BodySize]?: number | string };

const isBuiltIn = (key: string): key is BodySize =>
  (customerBuiltInExtraProps as readonly string[]).includes(key);

export { isBuiltIn as isBuiltInProperty };

/** Sizes are fields of the customer; what else the shop notes is a list of its own. */
export function splitProperties<Value>(properties: [string, Value][]) {
  const own = properties.filter(([key]) => !isBuiltIn(key));
  return {
    sizes: Object.fromEntries(properties.filter(([key]) => isBuiltIn(key))),
    extProps: own.map(([propName, propVal]) => ({ propName, propVal })),
  };
}

export const builtInExtraPropNames = () =>
  new Map<string, string>(customerBuiltInExtraProps.map((key) => [key, t(key)]));

export const builtInExtraPropUnit = () =>
  new Map<string, string>(
    customerBuiltInExtraProps.map((key) => {
      if (key === 'footSizeId') return [key, t('yard')];
      return [key, key === 'bodyWeight' ? 'kg' : 'cm'];
    }),
  );

/** A page shows the rest of somebody, even if these can't be read. */
function ownProperties(options?: string): OwnProperty[] {
  try {
    return JSON.parse(options || '[]');
  } catch {
    return [];
  }
}

/** What is shown besides the fields that everybody has. */
export function shownProperties({ support, selfView }: CustomerViewConfig = {}) {
  const shown = (selfView?.tds ?? '').split(',');
  const names = builtInExtraPropNames();
  const units = builtInExtraPropUnit();
  const sizes = customerBuiltInExtraProps
    .filter((key) => !support || shown.includes(key))
    .map((key) => ({ key, name: names.get(key) ?? '', unitName: units.get(key) ?? '' }));
  return [
    ...sizes,
    ...ownProperties(selfView?.options)
      .filter(({ name }) => shown.includes(name))
      .map(({ name, caption, unit = '' }) => ({ key: name, name: caption, unitName: unit })),
  ] satisfies CustomerProperty[];
}

interface Birth {
  /** 1 for a birthday of the lunar calendar. */
  birthLunarFlag?: number | string;
  /** Its year, month and day in that calendar. */
  birthMd?: string;
  /** The solar day. */
  birthday?: string;
}

export function lunarText(birthMd: string) {
  const [, year, month, day] = /^(\d+)-(-?\d+)-(\d+)/.exec(birthMd) ?? [];
  return lunarCalendar.text([Number(year), Number(month), Number(day)]);
}

/** A birthday is the same every year, and most years lack the leap month that he was born in. */
export const lunarDateText = ([year, month, day]: LunarDate) =>
  [year, ...[Math.abs(month), day].map((part) => String(part).padStart(2, '0'))].join('-');

export function getBirthdayStr({ birthLunarFlag, birthMd, birthday }: Birth) {
  const isLunar = Number(birthLunarFlag) === 1;
  if (isLunar && birthMd) {
    // In figures it would be taken for a day of the usual calendar.
    const calendar = isChineseLocale() ? '' : bracketed(t('lunarCalendar').toLowerCase());
    return lunarText(birthMd) + calendar;
  }
  // Who was never asked for a calendar has a solar birthday.
  if (!isLunar && birthday) return DateUtl.dateText(birthday);
  return '-';
}
