// The package's own types aren't in its list of exports.
declare module 'solarlunar' {
  // Fields with l give the lunar date, those with c the Gregorian one.
  export interface SolarLunarResult {
    lYear: number;
    lMonth: number;
    lDay: number;
    isLeap: boolean;
    cYear: number;
    cMonth: number;
    cDay: number;
  }

  const solarLunar: {
    /**
     * Gives 0 for a year without a leap month.
     */
    leapMonth(year: number): number;
    leapDays(year: number): number;
    monthDays(year: number, month: number): number;
    toChinaMonth(month: number): string;
    toChinaDay(day: number): string;
    /**
     * A date that can't be converted gives -1, so check for it before reading any field.
     */
    solar2lunar(year?: number, month?: number, day?: number): SolarLunarResult | -1;
    lunar2solar(
      year: number,
      month: number,
      day: number,
      isLeapMonth?: boolean,
    ): SolarLunarResult | -1;
  };
  export default solarLunar;
}
