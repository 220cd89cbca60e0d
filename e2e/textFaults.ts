import type { Page } from '@playwright/test';

/**
 * Asks the page's own geometry for texts that can't be read whole: cut, broken within a word, outside the window,
 * lying on one another, or hints wider than their field. What somebody has named himself may be cut: these names, or
 * all that is Chinese where the application speaks another language.
 */
export const textFaults = (page: Page, names?: string[]) =>
  page.evaluate(async (names) => {
    await document.fonts.ready;
    const faults: string[] = [];
    const shown: { element: Element; text: string; box: DOMRect }[] = [];
    const isNamed = (text: string) =>
      names ? names.some((name) => text.includes(name)) : /\p{Script=Han}/u.test(text);
    const isVisible = (element: Element) =>
      element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
      !element.closest('svg, script, style, [aria-hidden=true], [inert]');

    /** Rows and tabs that are pushed sideways. */
    const canScroll = (element: Element | null): boolean =>
      Boolean(element) &&
      ((element as Element).scrollWidth > (element as Element).clientWidth + 1 &&
      /auto|scroll/.test(getComputedStyle(element as Element).overflowX)
        ? true
        : canScroll((element as Element).parentElement));

    const isBroken = (node: Node) =>
      [...(node.textContent ?? '').matchAll(/[\p{Script=Latin}\p{Script=Cyrillic}]{3,}/gu)].some(
        ({ index, 0: word }) => {
          const range = document.createRange();
          range.setStart(node, index);
          range.setEnd(node, index + word.length);
          const tops = [...range.getClientRects()].map(({ top }) => top);
          return Math.max(...tops) - Math.min(...tops) > 5;
        },
      );

    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      const text = node.textContent?.trim() ?? '';
      let element = node.parentElement;
      if (!text || !element || !isVisible(element) || isNamed(element.textContent)) continue;
      if (/iconfont/i.test(getComputedStyle(element).fontFamily)) continue;
      if (isBroken(node)) faults.push(`broken: ${text}`);
      const range = document.createRange();
      range.selectNodeContents(node);
      const box = range.getBoundingClientRect();
      // A text within a text is cut by the outer one.
      while (element.parentElement && getComputedStyle(element).display === 'inline')
        element = element.parentElement;
      const { scrollWidth, clientWidth, scrollHeight, clientHeight } = element;
      const { overflowX, fontSize } = getComputedStyle(element);
      const isCut =
        scrollWidth > clientWidth + 1 ||
        scrollHeight > clientHeight + Number.parseFloat(fontSize) / 2;
      if (overflowX !== 'visible' && isCut) faults.push(`cut: ${text}`);
      const over = Math.round(Math.max(box.right - innerWidth, -box.left));
      if (over > 2 && !canScroll(element)) faults.push(`outside: ${text}`);
      const hit = document.elementFromPoint(box.x + box.width / 2, box.y + box.height / 2);
      if (hit && element.contains(hit)) shown.push({ element, text, box });
    }

    for (const input of document.querySelectorAll('input')) {
      if (input.value || !input.clientWidth || !isVisible(input)) continue;
      const pen = document.createElement('canvas').getContext('2d');
      if (!pen) continue;
      pen.font = getComputedStyle(input).font;
      if (pen.measureText(input.placeholder).width > input.clientWidth + 1)
        faults.push(`hint: ${input.placeholder}`);
    }

    shown.forEach((one, index) => {
      for (const other of shown.slice(index + 1)) {
        if (one.element === other.element) continue;
        const [a, b] = [one.box, other.box];
        const wide = Math.min(a.right, b.right) - Math.max(a.left, b.left);
        const high = Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top);
        if (wide > 3 && high > 6) faults.push(`covered: ${one.text} | ${other.text}`);
      }
    });
    return [...new Set(faults)];
  }, names);
