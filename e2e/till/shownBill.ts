import type { Page } from '@playwright/test';

/** A bill as it stands on the screen, or in the books. */
export interface ShownBill {
  /** Pieces and price by style, colour and size: "A1001 白色 S" is "2 × 69". */
  lines: Record<string, string>;
  due: number;
  /** Who is on the other side. */
  party: string;
  staff: string;
  remark: string;
}

/**
 * Reads the bill that is being made, also where other pages cover it; nothing where there is none. Its
 * party is one of these.
 */
export const shownBill = (page: Page, parties: string[]) =>
  page.evaluate((names): ShownBill | undefined => {
    const textsOf = (element: Element) => {
      const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
      const texts: string[] = [];
      while (walker.nextNode()) texts.push(`${walker.currentNode.textContent}`.trim());
      return texts.filter(Boolean);
    };
    const SUM = /^合计-?[\d.]+件/;
    const remark = [...document.querySelectorAll('textarea')]
      .filter(({ placeholder }) => placeholder === '请输入备注')
      .at(-1);
    let bill = remark?.parentElement;
    while (bill && !textsOf(bill).some((text) => SUM.test(text))) bill = bill.parentElement;
    if (!remark || !bill) return undefined;
    const lines: ShownBill['lines'] = {};
    let code = '';
    for (const row of bill.querySelectorAll('[data-testid=bill-style], [data-testid=bill-line]')) {
      const texts = textsOf(row);
      if (row.getAttribute('data-testid') === 'bill-style') {
        code = `${texts[1]} `;
        continue;
      }
      // Below its style a line says only the colour and size; alone it begins with the name.
      const variant = code ? texts[0] : texts.find((text) => text.includes(' · '));
      const [, price, num] = texts.join(' ').match(/([\d.]+) × (-?[\d.]+)$/) ?? [];
      lines[`${code}${variant?.replaceAll(' · ', ' ')}`] = `${num} × ${price}`;
    }
    const texts = textsOf(bill);
    const after = (titles: RegExp) => {
      const place = texts.findIndex((text) => titles.test(text));
      return place < 0 ? undefined : texts[place + 1];
    };
    const due = after(/^应[收退]$/) ?? after(SUM);
    return {
      lines,
      due: Number(`${due}`.replace(/[^\d.-]/g, '')),
      party: names.find((name) => texts.includes(name)) ?? '',
      staff: after(/^(营业员|经办人)$/) ?? '',
      remark: remark.value,
    };
  }, parties);
