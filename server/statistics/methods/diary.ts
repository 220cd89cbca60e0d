/*
 * Answers two diary forms with the figures of diaryFigures for the shops that reportShops finds
 * for the form and session. The trend form works out a period and the one to compare it with, asks
 * for both sets of figures and pairs them by position. The other form takes a first and a last day
 * and passes the figures on with no comparison. Both flatten the sections into one object whose
 * keys are the section name and a suffix.
 */
import { Features } from '../../../src/core/rights/Features';
import { comparedPeriod, type Period, periodOf } from '../../../src/statistics/periods';
import { CompareChooseMode, DateChooseMode } from '../../../src/statistics/statisticsConstants';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { may } from '../../core/people/rights';
import { refuse } from '../../core/people/session';
import { roundMoney } from '../../core/records/record';
import { dayOf, reportShops } from '../../core/records/reportScope';
import { diaryFigures, type Figures, salesTrend } from '../diaryFigures';

/** By which part a figure rose or fell; nothing to compare with is no part. */
const changeRatio = (current: number, last: number) =>
  last ? roundMoney((current - last) / Math.abs(last)) : null;

/** Each figure beside that of the other period. */
function beside(figures: Figures, last: Figures = {}) {
  // With 150 now and 100 before, a figure becomes current 150, last 100 and linkRatio 0.5. A
  // figure the other period lacks counts as 0 there and gets a null ratio, which avoids a division
  // by zero. Names found only in `last` are dropped, since the entries come from `figures`.
  const pairs = Object.entries(figures).map(([name, number]) => [
    name,
    { current: number, last: last[name] ?? 0, linkRatio: changeRatio(number, last[name] ?? 0) },
  ]);
  return Object.fromEntries(pairs);
}

/** A day, week, month or year beside another one. */
const trendDiary: HandlerOf<'vx-rofa-trend-diary'> = (form, session) => {
  // The form counts kinds from 1 and the enums from 0. A missing, empty or zero kind becomes 1 and
  // so mode 0, while text that is no number becomes NaN and fails the `in` test below.
  const mode: DateChooseMode = Number(form.timeKind || 1) - 1;
  const compare: CompareChooseMode = Number(form.trendKind || 1) - 1;
  if (mode === DateChooseMode.other || !(mode in DateChooseMode)) refuse('统计周期不正确');
  if (!(compare in CompareChooseMode)) refuse('对比方式不正确');
  const now = dayOf(form.now);
  const period = periodOf(now, mode);
  const lastPeriod = comparedPeriod(now, mode, compare);
  const shops = reportShops(form, session);
  // The sections and their shops are matched by index further down, so both calls must get the
  // same shops and session and return them in the same order.
  const before = diaryFigures({ period: lastPeriod, shops, session });
  const sections = diaryFigures({ period, shops, session }).map(
    ({ name, all, shops: own }, index) => [
      [`${name}Quota`, beside(all, before[index].all)],
      [
        `${name}QuotaShops`,
        own.map(({ figures, ...shop }, place) => ({
          ...shop,
          ...beside(figures, before[index].shops[place].figures),
        })),
      ],
    ],
  );
  // Spreading `false` adds no key, so without the right to sales, or for a whole year, the answer
  // simply lacks salesMoneyTrendQuota.
  return {
    ...Object.fromEntries(sections.flat()),
    lastDateArea: lastPeriod,
    ...(may(Features.diary.sale, session) &&
      mode !== DateChooseMode.year && {
        salesMoneyTrendQuota: salesTrend({ period, shops, session }),
      }),
  };
};

/** Any days. */
const areaDiary: HandlerOf<'vx-rofa-area-diary-for-diary'> = (form, session) => {
  // Days given the wrong way round are swapped, as the plain sort puts the smaller text first.
  const [startDate, endDate] = [dayOf(form.startDate), dayOf(form.endDate)].sort();
  const period: Period = { startDate, endDate };
  const sections = diaryFigures({ period, shops: reportShops(form, session), session });
  return Object.fromEntries(
    sections.flatMap(({ name, all, shops }) => [
      [`${name}Diary`, all],
      [`${name}DiaryShops`, shops.map(({ figures, ...shop }) => ({ ...shop, ...figures }))],
    ]),
  );
};

export default {
  'vx-rofa-trend-diary': trendDiary,
  'vx-rofa-area-diary-for-diary': areaDiary,
} satisfies Handlers;
