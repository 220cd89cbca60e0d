import type { Page, Request } from '@playwright/test';
import { drawn } from './drawn';
import { findTargets, LEFT_ALONE } from './targets';

/** They say themselves that nothing comes of them. */
const PROMISES_NOTHING = /^(取消|关闭|返回|否|继续编辑|我知道了|知道了)$/;
/** The application asks by itself, whatever somebody presses. */
const BY_ITSELF = /^vx-(syncdata|rofa-message-getUnreadMsgCount)$/;
const MOST_ANSWERS = 8;
const QUIET_MS = 150;
const PATIENCE_MS = 2000;

/** What stands on the pages, and on each dialog and message over them. */
const layers = (page: Page) =>
  page.evaluate(() => {
    const told = new Map<Element | null, string>();
    for (const element of document.querySelectorAll('body *')) {
      if (!element.checkVisibility()) continue;
      const texts = [...element.childNodes].map((node) => (node instanceof Text ? node.data : ''));
      const { value } = element as Partial<HTMLInputElement>;
      const isOn = element.ariaChecked;
      // Icons are letters of their own, and some come and go with the cursor.
      const line = [...texts, value, isOn].join('').replace(/\p{Co}/gu, '');
      const layer = element.closest('[role=dialog], [role=status]');
      if (line) told.set(layer, `${told.get(layer) ?? ''}${line}\n`);
    }
    return [...told.values()];
  });

/** Whether a press leads to a request, a page, a message or another figure. */
async function leadsSomewhere(page: Page, press: () => Promise<void>) {
  const before = new Set(await layers(page));
  let hasAsked = false;
  const noteRequest = (request: Request) => {
    if (!request.url().includes('/api.do')) return;
    const method = new URLSearchParams(request.postData() ?? '').get('apiKey') ?? '';
    hasAsked ||= !BY_ITSELF.test(method);
  };
  const noteChooser = () => {
    hasAsked = true;
  };
  page.on('request', noteRequest).on('filechooser', noteChooser);
  await press();
  const isSeen = async () => hasAsked || (await layers(page)).some((layer) => !before.has(layer));
  const end = Date.now() + PATIENCE_MS;
  while (!(await isSeen()) && Date.now() < end) await drawn(page, QUIET_MS);
  page.off('request', noteRequest).off('filechooser', noteChooser);
  return isSeen();
}

/** The newest dialog or sheet over the page. */
const dialogOn = (page: Page) => page.getByRole('dialog').filter({ visible: true }).last();

/**
 * What the question over the page can be answered with. A message alone is none, nor is a calendar, a list or
 * a form, whose values may stay as they are.
 */
async function answersOn(page: Page) {
  const dialog = dialogOn(page);
  if (!(await dialog.count()) || (await dialog.getByRole('radio').count())) return [];
  const targets = await findTargets(page);
  const isQuestion = targets.length > 1 && targets.length <= MOST_ANSWERS;
  if (!isQuestion || targets.some(({ isField }) => isField)) return [];
  return targets.filter(({ name }) => !LEFT_ALONE.test(name));
}

/** The words of the question over the page, if there is one. */
export const questionOn = async (page: Page) =>
  (await answersOn(page)).length ? dialogOn(page).innerText() : '';

/**
 * Presses each answer of the question on the page, which `askAgain` asks anew. Says of each whether anything
 * came of it.
 */
export async function tryAnswers(page: Page, askAgain: () => Promise<unknown>) {
  const outcome: Record<string, boolean> = {};
  for (const { name } of await answersOn(page)) {
    if (Object.keys(outcome).length) await askAgain();
    const answer = (await answersOn(page)).find((one) => one.name === name);
    if (!answer) break;
    outcome[name] = await leadsSomewhere(page, () => page.mouse.click(answer.x, answer.y));
  }
  return outcome;
}

/**
 * The answers of which nothing came. As many may be without effect as promise none: where "Cancel" takes
 * back what was typed, "OK" leaves it as it is.
 */
export function deadAnswers(outcome: Record<string, boolean>) {
  const names = Object.keys(outcome);
  const dead = names.filter((name) => !outcome[name]);
  const isExcused = (name: string) => PROMISES_NOTHING.test(name);
  if (dead.length <= names.filter(isExcused).length) return [];
  return dead.filter((name) => !isExcused(name));
}
