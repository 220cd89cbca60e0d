import { isDeepStrictEqual } from 'node:util';
import type { Locator, Page } from '@playwright/test';
import { seededRandom } from '../../server/core/random';
import { scan } from '../scan';
import { expect } from '../shop';
import { stored } from '../stored';
import type { Party, Sku } from './dayInShop';
import { type ShownBill, shownBill } from './shownBill';

export interface Line {
  sku: Sku;
  num: number;
  price: number;
}

/** A bill as somebody has it in his head. */
export interface Bill {
  lines: Line[];
  /** What is left of the usual prices: 0.9 after 10 % off. */
  rate: number;
  party?: Party;
  staff: string;
  remark: string;
  /** It was put aside under this number. */
  billNo?: string;
  /** How it stood on the screen when the application ended. */
  draft?: Work;
}

/** A bill with what is half done around it. */
interface Work {
  bill: Bill;
  /** Ticked or typed beside the bill, and not on it yet. */
  beside: { sku: Sku; num: number; price?: number }[];
  /** Changed in the open editor of a line, which covers the bill. */
  changed?: { sku: Sku; num: number; price?: number };
}

/** Something that can be done now, and how often somebody does it. */
export type Deed = [times: number, deed: () => Promise<void>];

export const cents = (amount: number) => Math.round(amount * 100 + 1e-6) / 100;

const copyOf = (bill: Bill): Bill => ({ ...bill, lines: bill.lines.map((line) => ({ ...line })) });

/** How it must look. */
const asShown = ({ lines, party, staff, remark }: Bill): ShownBill => ({
  lines: Object.fromEntries(
    lines.map(({ sku, num, price }) => [sku.name, `${num} × ${cents(price)}`]),
  ),
  due: cents(lines.reduce((sum, { num, price }) => sum + cents(num * cents(price)), 0)),
  party: party?.name ?? '',
  staff,
  remark,
});

/**
 * Makes bills at a wide screen for a day, in an order that follows from a number, and remembers what he
 * did. After each step the screen must show the bill that he has in his head.
 */
export abstract class Clerk {
  /** What he did, to be read where it ends badly. */
  readonly diary: string[] = [];
  /** The bills that were put aside, as the server has them. */
  readonly suspended: Bill[] = [];
  protected readonly random;
  protected bill: Bill;
  protected beside: Work['beside'] = [];
  private changed: Work['changed'];
  private remarks = 0;

  constructor(
    protected readonly page: Page,
    readonly skus: Sku[],
    readonly parties: Party[],
    seed: number,
    /** The picker lists each colour and size, and not styles. */
    protected readonly hasTicks: boolean,
  ) {
    this.random = seededRandom(seed);
    this.bill = this.newBill();
  }

  /** Opens a bill from home. */
  protected abstract start(): Promise<void>;
  /** What this kind of bill adds, while nothing covers it. */
  protected abstract ownDeeds(): Deed[];
  /** What a piece costs without anything agreed. */
  protected abstract usualPrice(sku: Sku): number;

  // --- What he has in his head

  protected newBill(): Bill {
    return { lines: [], rate: 1, staff: '李木子', remark: '' };
  }

  protected note(deed: string) {
    this.diary.push(deed);
  }

  protected get names() {
    return this.parties.map(({ name }) => name);
  }

  protected priceOf(sku: Sku) {
    return this.usualPrice(sku) * (sku.isSpecial ? 1 : this.bill.rate);
  }

  protected get hasGoods() {
    return this.bill.lines.length + this.beside.length > 0;
  }

  private add(sku: Sku, num: number, price?: number) {
    const line = this.bill.lines.find((one) => one.sku === sku);
    if (!line) {
      this.bill.lines.push({ sku, num, price: price ?? this.priceOf(sku) });
      return;
    }
    line.num += num;
    line.price = price ?? line.price;
  }

  /** What lies beside the bill comes onto it. */
  protected takeBeside() {
    for (const { sku, num, price } of this.beside) this.add(sku, num, price ?? this.priceOf(sku));
    this.beside = [];
  }

  protected get aside() {
    const { billNo } = this.bill;
    return billNo ? this.suspended.find((one) => one.billNo === billNo) : undefined;
  }

  /** The bill is saved or put aside, and the next one begins. */
  protected endBill() {
    const { aside } = this;
    if (aside) this.suspended.splice(this.suspended.indexOf(aside), 1);
    this.bill = this.newBill();
  }

  // --- What he sees

  protected get left() {
    return this.page.getByTestId('left').last();
  }

  protected get right() {
    return this.page.getByTestId('right').last();
  }

  protected get dialog() {
    return this.page.getByRole('dialog').last();
  }

  protected press(name: string | RegExp, where: Locator | Page = this.page) {
    return where
      .getByRole('button', { name, exact: true })
      .filter({ visible: true })
      .last()
      .click();
  }

  /** Waits until the screen shows what he has in his head. */
  async expectBill() {
    await expect
      .poll(() => shownBill(this.page, this.names), { timeout: 15_000 })
      .toEqual(asShown(this.bill));
  }

  // --- What he does

  async open() {
    await this.start();
    await this.expectBill();
  }

  async doSomething() {
    const deeds = [
      ...(this.changed ? this.deedsOverLine() : [...this.commonDeeds(), ...this.ownDeeds()]),
      ...this.deedsBeside(),
      [1, this.narrow] satisfies Deed,
    ];
    const chances = deeds.flatMap(([times, deed]) => Array<() => Promise<void>>(times).fill(deed));
    await this.random.pick(chances).call(this);
    await this.expectBill();
  }

  private commonDeeds(): Deed[] {
    const deeds: Deed[] = [[5, this.scan]];
    if (this.bill.lines.length) deeds.push([3, this.openLine]);
    if (this.hasGoods) deeds.push([1, this.giveUp], [1, this.restart]);
    return deeds;
  }

  private async scan() {
    const skus = Array.from({ length: this.random.int(1, 3) }, () => this.random.pick(this.skus));
    this.note(`scans ${skus.map(({ name }) => name).join(', ')}`);
    await scan(this.page, ...skus.map(({ barcode }) => barcode));
    for (const sku of skus) this.add(sku, 1);
  }

  // --- Beside the bill

  private deedsBeside(): Deed[] {
    const { beside, hasTicks } = this;
    const deeds: Deed[] = [];
    if (!beside.length || hasTicks) deeds.push([4, this.pick]);
    if (beside.length) deeds.push([3, this.take]);
    if (beside.length && !hasTicks) deeds.push([1, this.leaveGrid]);
    return deeds;
  }

  private async pick() {
    const { right, beside } = this;
    const sku = this.random.pick(this.skus.filter((one) => !beside.some((had) => had.sku === one)));
    const num = this.random.int(1, 3);
    this.note(`enters ${num} of ${sku.name} beside the bill`);
    await right.getByPlaceholder('名称/款号/拼音').fill(sku.code);
    if (this.hasTicks) {
      await right.getByRole('checkbox', { name: new RegExp(`${sku.name}$`) }).click();
      const field = right.getByRole('textbox', {
        name: new RegExp(`${sku.color} ${sku.size} 数量$`),
      });
      // It unfolds first.
      await expect(field).toBeInViewport({ ratio: 1 });
      await field.fill(String(num));
      await field.press('Enter');
    } else {
      await right.getByRole('button', { name: new RegExp(`\\b${sku.code}\\b`) }).click();
      await this.press(sku.color, right);
      await right.getByRole('textbox', { name: sku.size, exact: true }).fill(String(num));
    }
    beside.push({ sku, num });
  }

  private async take() {
    this.note('puts that on the bill');
    await this.press(this.hasTicks ? '完成' : '确定', this.right);
    this.takeBeside();
  }

  private async leaveGrid() {
    this.note('goes back without it');
    await this.press('返回', this.right);
    await this.press('确定', this.dialog);
    this.beside = [];
  }

  // --- Over a line

  private deedsOverLine(): Deed[] {
    const deeds: Deed[] = [
      [4, this.endLine],
      [1, this.leaveLine],
    ];
    // After a start a grid opens over the line, and not beside it.
    if (this.hasTicks || !this.beside.length) deeds.push([1, this.restart]);
    return deeds;
  }

  private async openLine() {
    const line = this.random.pick(this.bill.lines);
    const shown = await shownBill(this.page, []);
    const place = Object.keys(shown?.lines ?? {}).indexOf(line.sku.name);
    await this.left.getByTestId('bill-line').nth(place).click();
    const field = (name: string) => this.left.getByRole('textbox', { name, exact: true });
    if (this.random.chance(0.5)) {
      const num = this.random.pick([1, 2, 3, 4, 5].filter((one) => one !== line.num));
      this.note(`types ${num} pieces over ${line.sku.name}`);
      await field('数量').fill(String(num));
      this.changed = { sku: line.sku, num: num - line.num };
    } else {
      const usual = Math.ceil(line.sku.price * (this.random.int(80, 99) / 100));
      const price = usual === line.price ? usual + 1 : usual;
      this.note(`types ${price} as the price of ${line.sku.name}`);
      await field('单价').fill(String(price));
      this.changed = { sku: line.sku, num: 0, price };
    }
    if (this.random.chance(0.7)) await this.endLine();
  }

  private async endLine() {
    const { changed, bill } = this;
    const line = bill.lines.find(({ sku }) => sku === changed?.sku);
    if (!line || !changed) return;
    this.note('confirms the line');
    await this.press('确定', this.left);
    line.num += changed.num;
    line.price = changed.price ?? line.price;
    this.changed = undefined;
  }

  private async leaveLine() {
    this.note('leaves the line as it was');
    await this.press('返回', this.left);
    await this.press('确定', this.dialog);
    this.changed = undefined;
  }

  // --- The bill as a whole

  /** Bills without a name are told apart by it, and a draft that has it has everything before it. */
  protected async writeRemark() {
    this.remarks += 1;
    this.bill.remark = `第${this.remarks}单`;
    await this.left.getByPlaceholder('请输入备注').fill(this.bill.remark);
  }

  private async giveUp() {
    this.note('gives the bill up');
    const { aside, bill, beside } = this;
    await this.press('返回', this.left);
    const isAsItWas =
      aside && !aside.draft && !beside.length && isDeepStrictEqual(asShown(aside), asShown(bill));
    if (!isAsItWas) await this.press(/^(返回|确定)$/, this.dialog);
    if (aside) aside.draft = undefined;
    this.beside = [];
    this.bill = this.newBill();
    await this.open();
  }

  private async restart() {
    const { bill, changed } = this;
    // A number that is still being typed goes with the application.
    if (changed) await this.page.keyboard.press('Tab');
    else await this.writeRemark();
    this.note('starts the application anew');
    const line = changed && bill.lines.find(({ sku }) => sku === changed.sku);
    const newest = line ? `"typed":{"num":${line.num + changed.num},` : bill.remark;
    const isKept = async () => (await stored(this.page)).replaceAll('\\', '').includes(newest);
    await expect.poll(isKept).toBe(true);
    await this.page.reload();
    this.leaveAside();
    await this.open();
    await this.expectOpenPages();
  }

  /** A bill that was put aside before isn't opened by itself: its changes wait with it. */
  protected leaveAside() {
    const { bill, beside, changed, aside } = this;
    if (!aside) return;
    aside.draft = { bill, beside, changed };
    Object.assign(this, { bill: this.newBill(), beside: [], changed: undefined });
  }

  /** What was half done is there again, each on its side. */
  private async expectOpenPages() {
    const title = (name: string) => ({ name, exact: true });
    if (this.beside.length && !this.hasTicks) {
      await this.right.getByRole('heading', title('录入数量')).waitFor();
    }
    if (this.changed) await this.left.getByRole('heading', title('修改明细')).waitFor();
  }

  protected async takeUp() {
    const aside = this.random.pick(this.suspended);
    this.note(`takes ${aside.remark} up`);
    await this.press(/张挂单$/, this.left);
    await this.press(new RegExp(`${aside.billNo}`), this.right);
    Object.assign(this, aside.draft ?? { bill: copyOf(aside) });
    await this.expectOpenPages();
  }

  private async narrow() {
    const width = this.random.pick([390, 800]);
    this.note(`looks at it ${width} wide`);
    await this.page.setViewportSize({ width, height: 844 });
    await this.expectBill();
    await this.page.setViewportSize({ width: 1280, height: 800 });
  }
}
