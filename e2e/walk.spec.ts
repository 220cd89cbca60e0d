import type { ConsoleMessage, Page } from '@playwright/test';
import { seededRandom } from '../server/core/random';
import { demoLogins } from '../server/demo/seed';
import { deadAnswers, questionOn, tryAnswers } from './answers';
import { drawn } from './drawn';
import { login } from './login';
import { pagesOf } from './navigationOf';
import { expect, test } from './shop';
import { findTargets, LEFT_ALONE, type Target } from './targets';

/**
 * Presses whatever there is, and fails at an uncaught error, a page without a word, a value that nobody
 * can read, state that changes outside an action, a spinner that stays, or an answer to a question that leads
 * to nothing. "npm run walk" does it for each seed; WALK_STEPS and WALK_SEEDS say how far and how often,
 * WALK_AS who walks: 店长, 店员 or 收货员. It isn't part of the tests: what it finds depends on the day and the
 * machine.
 */
const SEEDS = (process.env.WALK_SEEDS ?? '1,2,3,4').split(',').map(Number);
const STEPS = Number(process.env.WALK_STEPS ?? 300);
const SPINNER_MS = 20_000;
const QUIET_MS = 150;
const UNREADABLE = /undefined|\bNaN\b|\[object |Invalid Date|\[missing|Cannot (read|destructure)/;

const shownText = (page: Page) => page.locator('body').innerText();

/** A field has its value after its name, and whoever chooses the same changes nothing. */
const isChosen = ({ name }: Target, answer: string) => name.indexOf(answer.split(' ')[0]) > 0;

/** The way back to a question: to the page that asked it, and to what was pressed there. */
async function wayBack(page: Page, { x, y }: Target) {
  const pages = await pagesOf(page);
  const state = await pages.evaluateHandle((open) => open.getState());
  return async () => {
    // An answer may have led to another question.
    if (await page.getByRole('dialog').count()) await page.keyboard.press('Escape');
    await drawn(page, QUIET_MS);
    await pages.evaluate((open, before) => open.reset(before), state);
    await drawn(page, QUIET_MS);
    await page.mouse.click(x, y);
    await drawn(page, QUIET_MS);
  };
}

for (const seed of SEEDS) {
  test(`walk ${seed}`, async ({ page }, info) => {
    test.skip(!process.env.WALK, 'npm run walk');
    test.setTimeout(STEPS * 30_000);
    const random = seededRandom(seed);
    const steps: string[] = [];
    const faults: string[] = [];
    const asked = new Set<string>();
    let covered = 0;
    const note = (fault: string) => {
      const way = steps.slice(-8).join(' > ');
      if (faults.some((known) => known.startsWith(fault))) return;
      faults.push(`${fault}\n    ${way}`);
      const path = info.outputPath(`${faults.length}.png`);
      page.screenshot({ path }).catch(() => undefined);
    };
    page.on('pageerror', (error) => note(`error: ${error.message}`));
    page.on('console', (message: ConsoleMessage) => {
      const text = message.text();
      const isError = message.type() === 'error' && !/Failed to load resource|net::/.test(text);
      if (isError || text.startsWith('[MobX]')) note(text);
    });
    page.on('dialog', (dialog) => dialog.accept().catch(() => undefined));
    page.on('popup', (popup) => popup.close());
    // As long as one is open, there is no second one.
    page.on('filechooser', (chooser) => chooser.setFiles([]).catch(() => undefined));
    await login(
      page,
      demoLogins.find(({ who }) => who === process.env.WALK_AS),
    );

    for (let step = 0; step < STEPS; step += 1) {
      const targets = (await findTargets(page)).filter(({ name }) => !LEFT_ALONE.test(name));
      // A shop may be on its way in, or something lie there that any key closes.
      covered = targets.length ? 0 : covered + 1;
      if (covered > 0 && covered < 10) {
        await page.keyboard.press('Escape');
        await page.waitForTimeout(1000);
        continue;
      }
      if (!targets.length || !page.url().startsWith('http://localhost')) {
        note('nothing to press');
        await page.waitForTimeout(500);
        steps.push('(reload)');
        await page.goto('/');
        await page.waitForTimeout(2000);
        continue;
      }
      const target = random.pick(targets);
      const { x, y, name, isField } = target;
      steps.push(name);
      await page.mouse.click(x, y);
      if (isField) await page.keyboard.type(String(random.int(1, 120)));
      await page.waitForTimeout(250);
      const spinner = page.getByRole('progressbar').filter({ visible: true });
      const isDone = () => expect(spinner).toHaveCount(0, { timeout: SPINNER_MS });
      await isDone().catch(() => note('a spinner stays'));
      const text = await shownText(page);
      const [unreadable] = text.match(UNREADABLE) ?? [];
      if (unreadable) {
        const at = text.indexOf(unreadable);
        note(`unreadable: ${text.slice(Math.max(0, at - 30), at + 40).replace(/\s+/g, ' ')}`);
      }
      const question = await questionOn(page);
      if (!question || asked.has(question)) continue;
      asked.add(question);
      // With an answer that starts the application anew, the way back is gone.
      const outcome = await tryAnswers(page, await wayBack(page, target)).catch(() => ({}));
      for (const answer of deadAnswers(outcome)) {
        if (isChosen(target, answer)) continue;
        note(`nothing comes of "${answer}" to "${question.replace(/\s+/g, ' ')}"`);
      }
    }
    expect(faults.join('\n')).toBe('');
  });
}
