import type { Page } from '@playwright/test';

export interface Target {
  x: number;
  y: number;
  name: string;
  /** One types into it. */
  isField: boolean;
  /** It stands out as the button that the page is about, or agrees to a question. */
  isMain: boolean;
}

/**
 * These end the walk, or lead out of the application. Where no telephone is, a browser without a window
 * waits for somebody to say so, and takes no other press.
 */
export const LEFT_ALONE = /退出登录|注销|退出账号|清空数据|切换账号|^(电话|短信)$|^[\d-]{7,}$/;

/** What can be pressed where it lies: nothing else covers it. */
export const findTargets = (page: Page) =>
  page.evaluate((): Target[] => {
    const roles = 'button checkbox radio tab switch menuitem link option';
    const pressable = ['input', 'textarea', ...roles.split(' ').map((role) => `[role=${role}]`)];
    return [...document.querySelectorAll<HTMLElement>(pressable.join())].flatMap((element) => {
      const { left, top, width, height } = element.getBoundingClientRect();
      const [x, y] = [left + width / 2, top + height / 2];
      const isShown = width && height && x > 0 && y > 0 && x < innerWidth && y < innerHeight;
      if (!isShown || element.getAttribute('aria-disabled') === 'true') return [];
      const topmost = document.elementFromPoint(x, y);
      if (!topmost || !(element.contains(topmost) || topmost.contains(element))) return [];
      const name = element.getAttribute('aria-label') || element.textContent || element.tagName;
      const isGradient = (one: Element) => /gradient/.test(getComputedStyle(one).backgroundImage);
      const isAnswer = /^alert__button_/.test(element.dataset.testid ?? '');
      const isField =
        element.matches('textarea, input:not([type=checkbox], [type=radio], [type=file])') &&
        !(element as HTMLInputElement).readOnly;
      return {
        x,
        y,
        // Icons are letters of their own.
        name: name
          .replace(/[\s\p{Co}]+/gu, ' ')
          .trim()
          .slice(0, 40),
        isField,
        isMain: isAnswer || [...element.children].some(isGradient),
      };
    });
  });
