import type { Page, Request } from '@playwright/test';
import { drawn } from './drawn';
import { findTargets, type Target } from './targets';

const TYPED = '713';
const NAME = '试一试';
const QUIET_MS = 150;
const MOST_PRESSES = 8;
const MOST_TRIES = 10;
/** Stands out at home: the page is done with, also where it has saved without a key. */
const AT_HOME = '快捷功能';
const SAVES = /^(保存|确定|完成|提交)$/;
/** What is typed there counts at once. */
const SEARCH = /搜索|查找|款号\/|输入(颜色|尺码)名称/;

/** Whether the number is among those of a request, as it was typed or as a share of 100 or 10. */
function has(text: string) {
  const numbers = text.match(/\d+(\.\d+)?/g) ?? [];
  return numbers.some((one) => [1, 10, 100].some((part) => Number(one) === Number(TYPED) / part));
}

/** The page that waits for what was typed. It may hear of a save that says nothing of it. */
const OPENER = 'the opener';

interface Call {
  method: string;
  body: string;
  saves: boolean;
}

/** The page says how much of the notes goes back. */
const CHANGE = /^找零\D*\d/;

const VOLATILE = /"\w*(hashKey|time|uuid|token)\w*":("[^"]*"|[\d.]+)/gi;
const isSave = ({ saves }: Call) => saves;
const isOfPage = ({ saves, method }: Call) => saves && method !== OPENER;
const saved = (calls: Call[]) =>
  calls
    .filter(isSave)
    .map(({ body }) => body.replace(VOLATILE, ''))
    .join();

/** Somebody who types into a field, and then presses the button that the page is about. */
export async function typist(page: Page) {
  const underWay = new Set<Request>();
  let sent: Call[] = [];
  let givesChange = false;
  page.on('request', (request) => {
    if (!request.url().includes('/api.do')) return;
    underWay.add(request);
    const form = new URLSearchParams(request.postData() ?? '');
    sent.push({
      method: form.get('apiKey') ?? '',
      body: [...form].map(([name, value]) => `"${name}":"${value}"`).join(),
      saves: /hashkey/i.test(`${form}`),
    });
  });
  page.on('console', (message) => {
    const body = message.text();
    if (body.startsWith('heard ')) sent.push({ method: OPENER, body, saves: true });
  });
  page.on('requestfinished', (request) => underWay.delete(request));
  page.on('requestfailed', (request) => underWay.delete(request));
  page.on('dialog', (dialog) => dialog.accept().catch(() => undefined));

  async function rest() {
    do await drawn(page, QUIET_MS);
    while (underWay.size);
  }

  const fields = async () =>
    (await findTargets(page)).filter(({ isField, name }) => isField && !SEARCH.test(name));

  async function type({ x, y }: Target, text = TYPED) {
    await page.mouse.click(x, y);
    await page.keyboard.press('ControlOrMeta+a');
    await page.keyboard.type(text);
  }

  /** A new record's name stands first, and nothing is saved without it. */
  async function nameFirst(field?: Target) {
    const [first] = await fields();
    const lacksName = await page.evaluate(({ x, y }) => {
      const input = document.elementFromPoint(x, y);
      const isText = input instanceof HTMLInputElement && /^(text)?$/.test(input.inputMode);
      return isText && input.type === 'text' && !input.value;
    }, first);
    if (lacksName && first.y !== field?.y) await type(first, NAME);
  }

  /** Whether somebody hears of what he typed. A question alone is none: it is answered, and he goes on. */
  async function isTold() {
    const toasts = await page.getByRole('status').filter({ visible: true }).allInnerTexts();
    if (toasts.some((text) => text && !/成功/.test(text))) return true;
    return (
      (await page
        .getByTestId(/^alert__button_/)
        .filter({ visible: true })
        .count()) === 1
    );
  }

  /** The main button, or the one that agrees to a question. The next page may still be on its way. */
  async function nextButton() {
    for (let tries = 0; tries < MOST_TRIES; tries += 1) {
      const targets = await findTargets(page);
      const main = targets.filter(({ isMain }) => isMain).at(-1);
      // Some forms are saved in their header.
      const found = main ?? targets.find(({ name }) => SAVES.test(name));
      if (found) return found;
      await rest();
    }
    return undefined;
  }

  /** Presses it, also on what opens then, until something is saved; gives what he did. */
  async function confirm() {
    const way: string[] = [];
    givesChange = false;
    while (way.length < MOST_PRESSES) {
      givesChange ||= (await page.getByText(CHANGE).filter({ visible: true }).count()) > 0;
      const next = await nextButton();
      if (!next || next.name === AT_HOME) break;
      way.push(next.name);
      await page.mouse.click(next.x, next.y);
      await rest();
      if (sent.some(isSave) || (await isTold())) break;
    }
    return way;
  }

  /** What became of a number in the field; nothing when it counts, or when the page says why it doesn't. */
  async function loses(field: Target, usual: () => Promise<string>, press?: string) {
    await nameFirst(field);
    sent = [];
    await type(field);
    if (press) await page.getByRole('button', { name: press, exact: true }).click();
    const way = await confirm();
    if (!way.length) return undefined;
    const isAsked = await page.getByTestId('popup-mask').filter({ visible: true }).count();
    if (isAsked && !sent.some(isSave)) return undefined;
    const calls = sent.some(isOfPage) ? sent.filter(isSave) : sent;
    if (givesChange || (await isTold()) || calls.some(({ body }) => has(body))) return undefined;
    // What a percentage comes to stands there, not the percentage itself.
    if (sent.some(isSave) && saved(sent) !== (await usual())) return undefined;
    return `${field.name}: ${way.join(' > ')} (${calls.map(({ method }) => method).join()})`;
  }

  /** What is saved when nobody types. */
  async function untouched(press?: string) {
    await nameFirst();
    sent = [];
    if (press) await page.getByRole('button', { name: press, exact: true }).click();
    await confirm();
    return saved(sent);
  }

  return { loses, untouched, fields, rest };
}
