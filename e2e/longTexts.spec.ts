import type { Page } from '@playwright/test';
import type { TextKey } from '../src/core/texts/i18n';
import es from '../src/resource/texts/es';
import ru from '../src/resource/texts/ru';
import { loginIn } from './login';
import { navigationOf } from './navigationOf';
import { pageParams } from './routes';
import { expect, test } from './shop';
import { textFaults } from './textFaults';

/**
 * Words are long in Spanish and Russian, and long ones have spoilt each of these pages once. A caption or
 * hint that doesn't fit: a shorter word, a `FittingText`, or a row that wraps.
 */
type Stop = [route: string, shows: TextKey];

const TABS: Stop[] = [
  ['DiaryScreen', 'businessSum'],
  ['MarketingHomeScreen', 'marketingActivities'],
];

const PAGES: Stop[] = [
  ['GoodsIndexScreen', 'stockCost'],
  ['GoodsEditScreen', 'save'],
  ['GoodsBatchOptionsScreen', 'selectAll'],
  ['BatchAddGoodsScreen', 'addOneGoods'],
  ['TagPrintScreen', 'selectAll'],
  ['TagPrintSettingScreen', 'save'],
  ['ChainReplenishScreen', 'demandRequisition'],
  ['SmartTagScreen', 'cumulativeDiscountRate'],
  ['CustomerEditV2Screen', 'save'],
  ['NewbieTaskScreen', 'newbieTasks'],
  ['OperationsAssistant', 'businessReports'],
];

/** What a till's day needs, with letters of 150 %. */
const ENLARGED: Stop[] = [
  ['SaleBillDetailsV2Screen', 'copyAs'],
  ['CustomerDetailsV2Screen', 'conIndicators'],
  ['CheckSummaryScreen', 'notCounted'],
  ['MarketSumScreen', 'billsSold'],
  ['IncomeExpensesScreen', 'allCategories'],
  ['MyAccountScreen', 'addAccount'],
];

/** One page's faults don't hide those of the next. */
const softly = expect.configure({ soft: true, timeout: 20_000 });

/** The same letters on every machine: the ones that the tests need anyway. */
function useOneFont() {
  const style = document.createElement('style');
  const fonts = ['Regular', 'Medium', 'Bold'].map(
    (weight) => `local("Noto Sans CJK SC ${weight}")`,
  );
  style.textContent = `@font-face { font-family: "Segoe UI"; src: local("Noto Sans CJK SC"), ${fonts} }`;
  addEventListener('DOMContentLoaded', () => document.head.append(style));
}

async function open(page: Page, name: string) {
  const pages = await navigationOf(page);
  const to = [name, pageParams()[name]] as const;
  await pages.evaluate((navigation, route) => navigation.navigate(...route), to);
}

for (const [locale, texts, width, stops] of [
  ['ru-RU', ru, 360, [...TABS, ...PAGES]],
  ['es-ES', es, 360, [...TABS, ...PAGES]],
  ['es-ES', es, 260, ENLARGED],
  // The bar at the left has a word for each button.
  ['ru-RU', ru, 1280, TABS],
] as const) {
  test.describe(locale, () => {
    test.use({ locale, isMobile: width < 500, viewport: { width, height: 800 } });

    test(`words are whole, ${width} points wide`, async ({ page }) => {
      await page.addInitScript(useOneFont);
      await loginIn(page, texts);
      for (const [route, shows] of stops) {
        await open(page, route);
        await page.getByText(texts[shows]).filter({ visible: true }).first().waitFor();
        await expect(page.getByRole('progressbar').filter({ visible: true })).toHaveCount(0);
        await softly.poll(() => textFaults(page), { message: route }).toEqual([]);
      }
    });
  });
}
