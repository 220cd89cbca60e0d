import { logIn } from '../server/testShop';
import es from '../src/resource/texts/es';
import { drawn } from './drawn';
import { loginIn } from './login';
import { pagesOf } from './navigationOf';
import { pageParams } from './routes';
import { expect, test } from './shop';

/**
 * Opens every page in Spanish, in a shop for pesos and in one for euros: no figure on it reads as nobody there writes.
 * Opening all pages takes minutes, so only "npm run walk" does; PAGES names some.
 */
const SHOPS = [
  ['es-MX', 'MXN', /\d\u00a0\d{3}(?!\d)|\d,\d{1,2}(?!\d)|\d\s?\$/],
  ['es-ES', 'EUR', /(?<![\d.])\d+\.\d{1,2}(?![\d.])|\d,\d{3}(?!\d)|€\s?\d/],
] as const;
/** Each begins with a shop of its own. */
const WALKERS = 4;
const { PAGES, WALK } = process.env;

/** They end the login or the shop, or need a device. */
const LEFT_OUT = /Switch|Auth|Login|Logout|Cancel|Camera|Scan/;
const QUIET_MS = 300;

for (const [locale, abbr, foreign] of SHOPS) {
  for (let part = 0; part < WALKERS; part += 1) {
    test.describe(`${locale}, ${part + 1} of ${WALKERS}`, () => {
      test.use({ locale });

      test('figures are written as people there write them', async ({ page }) => {
        test.skip(!WALK && !PAGES, 'npm run walk');
        test.setTimeout(0);
        logIn().ask('vx-config-currency-save', { abbr });
        await loginIn(page, es);
        const params = pageParams();
        const pages = await pagesOf(page);
        const names = await pages.evaluate((home) => home.getState().routeNames);
        const routes = PAGES?.split(/[\s,]+/) ?? names;
        const faults: string[] = [];
        for (const route of routes.filter((_, index) => index % WALKERS === part)) {
          if (LEFT_OUT.test(route)) continue;
          const to = [route, params[route]] as const;
          await pages.evaluate((home, [name, given]) => home.navigate(name, given), to);
          await drawn(page, QUIET_MS);
          const spinner = page.getByRole('progressbar').filter({ visible: true });
          await expect.soft(spinner, route).toHaveCount(0);
          await drawn(page, QUIET_MS);
          const lines = (await page.locator('body').innerText()).split('\n');
          for (const line of new Set(lines.filter((one) => foreign.test(one)))) {
            faults.push(`${route}: ${line}`);
            // The walk takes long, and somebody may end it.
            console.log(`${locale}, ${route}: ${line}`);
          }
          await pages.evaluate((home) =>
            home.reset({ index: 0, routes: home.getState().routes.slice(0, 1) }),
          );
        }
        expect(faults).toEqual([]);
      });
    });
  }
}
