import type { Page } from '@playwright/test';

/** A bill as it stands on the screen, or in the books. */
export interface ShownBill {
  /** Pieces and price by `lineName`: "A1001 白色 S" is "2 × 69". */
  lines: Record<string, string>;
  due: number;
  /** Who is on the other side. */
  party: string;
  staff: string;
  remark: string;
}

/** Pieces that come back have a line of their own. */
export const lineName = (sku: string, num: number) => (num < 0 ? `${sku} 退` : sku);
export const isReturned = (name: string) => name.endsWith(' 退');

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
    const SUM = /^(合计|盘点数)-?[\d.]+件/;
    const CODE = /^[A-Z]+\d+$/;
    const remark = [...document.querySelectorAll('textarea')]
      .filter(({ placeholder }) => placeholder === '请输入备注')
      .at(-1);
    let bill = remark?.parentElement;
    while (bill && !textsOf(bill).some((text) => SUM.test(text))) bill = bill.parentElement;
    if (!remark || !bill) return undefined;
    const lines: ShownBill['lines'] = {};
    let code = '';
    const rows = ['bill-style', 'bill-line', 'check-goods', 'check-sku'];
    for (const row of bill.querySelectorAll(rows.map((id) => `[data-testid=${id}]`).join())) {
      const texts = textsOf(row);
      const ownCode = texts.find((text) => CODE.test(text));
      if (ownCode) {
        code = `${ownCode} `;
        continue;
      }
      const id = row.getAttribute('data-testid');
      if (id === 'check-sku') {
        const [color, size, , num] = texts;
        if (color !== '颜色') lines[`${code}${color} ${size}`] = `${num} × 0`;
        continue;
      }
      if (id === 'check-goods') {
        const name = texts.find((text) => text.includes(' · '))?.replaceAll(' · ', ' ');
        lines[`${name}`] = `${texts.join(' ').match(/盘点\s*([\d.]+)/)?.[1]} × 0`;
        continue;
      }
      // Below its style a line says only the colour and size; alone it begins with the name.
      const variant = code ? texts[0] : texts.find((text) => text.includes(' · '));
      const [, price, num] = texts.join(' ').match(/([\d.]+) × (-?[\d.]+)$/) ?? [];
      const name = `${code}${variant?.replaceAll(' · ', ' ')}`;
      lines[Number(num) < 0 ? `${name} 退` : name] = `${num} × ${Number(price)}`;
    }
    const texts = textsOf(bill);
    const after = (titles: RegExp) => {
      const place = texts.findIndex((text) => titles.test(text));
      return place < 0 ? undefined : texts[place + 1];
    };
    const due = after(/^应收$/) ?? after(/^应退$/)?.replace('¥', '-') ?? after(SUM);
    return {
      lines,
      due: Number(`${due}`.replace(/[^\d.-]/g, '')),
      party: names.find((name) => texts.includes(name)) ?? '',
      staff: after(/^(营业员|经办人)$/) ?? '',
      remark: remark.value,
    };
  }, parties);
