/**
 * Declares just the locale tables and the default locale of xdate.
 */
declare module 'xdate' {
  interface Names {
    monthNames?: string[];
    monthNamesShort?: string[];
    dayNames?: string[];
    dayNamesShort?: string[];
  }
  const XDate: { locales: Record<string, Names>; defaultLocale: string };
  export default XDate;
}
