import type { Page } from '@playwright/test';
import { findTargets, type Target } from './targets';

const NUMBER = '35';
/** Somebody begins with another number, and takes it back. It is the smaller one: the page has nothing to say of it. */
const KEYS = ['1', '2', 'Backspace', 'Backspace', ...NUMBER];
const ROW_PX = 14;

type Place = Pick<Target, 'x' | 'y' | 'name'>;

/** Fields for numbers; what lies over an empty one hands on the press. */
const numberFields = (page: Page) =>
  page.evaluate((): Place[] =>
    [...document.querySelectorAll('input')].flatMap((field) => {
      const { left, top, width, height } = field.getBoundingClientRect();
      const [x, y] = [left + width / 2, top + height / 2];
      const row = field.parentElement?.parentElement;
      const isNumber = /numeric|decimal/.test(field.inputMode) && !field.readOnly;
      const isOpen = isNumber && row?.contains(document.elementFromPoint(x, y));
      return isOpen ? [{ x, y, name: field.ariaLabel ?? '' }] : [];
    }),
  );

/** All that the page says and holds, but for the time of day and what passes by itself. */
async function shownOn(page: Page) {
  const text = await page.locator('body').innerText();
  const words = await page.getByRole('status').filter({ visible: true }).allInnerTexts();
  const passing = words.join('\n').split('\n');
  const fields = page.locator('input').filter({ visible: true });
  const values = await fields.evaluateAll((all) =>
    all.map((one) => `${one.ariaLabel}: ${(one as HTMLInputElement).value}`),
  );
  const lines = text.split('\n').filter((line) => line && !passing.includes(line));
  return [...lines, ...values].filter((line) => !/\d:\d\d/.test(line));
}

/** The name of an account, for instance, which brings the money there. */
const titleOf = async (page: Page, { x, y }: Place) =>
  (await findTargets(page)).find(
    (one) => !one.isField && one.x < x && Math.abs(one.y - y) < ROW_PX,
  );

/**
 * Where a page makes something else of a number that is typed key by key than of the same one that is entered at once.
 * Before that somebody presses the name beside the next field, if it has one.
 */
export async function digitFaults(
  page: Page,
  begin: () => Promise<unknown>,
  rest: () => Promise<void>,
) {
  const enter = async (index: number, type: () => Promise<void>) => {
    await begin();
    await rest();
    const fields = await numberFields(page);
    const title = fields[1] && (await titleOf(page, fields[(index + 1) % fields.length]));
    if (title) await page.mouse.click(title.x, title.y);
    await rest();
    const field = (await numberFields(page))[index];
    if (!field) return undefined;
    await page.mouse.click(field.x, field.y);
    await page.keyboard.press('ControlOrMeta+a');
    await type();
    await page.evaluate(() => (document.activeElement as HTMLElement).blur());
    await rest();
    return { name: field.name, shown: await shownOn(page) };
  };
  const atOnce = () => page.keyboard.insertText(NUMBER);
  const byKeys = async () => {
    for (const key of KEYS) {
      await page.keyboard.press(key);
      await rest();
    }
  };

  const faults: string[] = [];
  let tried = 0;
  for (let once = await enter(0, atOnce); once; once = await enter(tried, atOnce)) {
    const { name, shown } = once;
    const typed = (await enter(tried, byKeys))?.shown ?? [];
    const differ = [...shown, ...typed].filter(
      (line) => shown.includes(line) !== typed.includes(line),
    );
    if (differ.length) faults.push(`${name}: ${differ.join(', ')}`);
    tried += 1;
  }
  return { faults, tried };
}
