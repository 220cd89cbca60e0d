import { isDeepStrictEqual } from 'node:util';
import type { Locator, Page } from '@playwright/test';
import { push } from '../../server/core/background/push';
import { endSession, sessionsOf } from '../../server/core/people/sessions';
import { seededRandom } from '../../server/core/random';
import { records, timeText } from '../../server/core/records/record';
import { testControl } from '../../server/core/testControl';
import { fillLogin } from '../login';
import { scan } from '../scan';
import { expect } from '../shop';
import { stored } from '../stored';
import { BOSS, type BookedBill } from './books';
import { asShown, Desk, type Line } from './Desk';
import type { Party, Sku } from './dayInShop';
import { shownBill } from './shownBill';

/** Something that can be done now, and how often somebody does it. */
export type Deed = [times: number, deed: () => Promise<void>];

const STAFF = ['李木子', '陈静', '赵磊'];
const LOGGED_OUT = '您的账号已在其他设备登录';
export const WIDE = { width: 1280, height: 800 };

/**
 * Makes bills at a wide screen for a day, in an order that follows from a number, and remembers what he
 * did. After each step the screen must show the bill that he has in his head.
 */
export abstract class Clerk {
  /** What he did, to be read where it ends badly. */
  readonly diary: string[] = [];
  /** What stood on the screen when a bill was confirmed, by its number. */
  readonly confirmed = new Map<string, BookedBill>();
  protected readonly random;
  protected desk = new Desk({ id: BOSS.shopId, name: '人民路店' }, (sku) => this.usualPrice(sku));
  protected otherDesk = new Desk({ id: 12, name: '万象城店' }, (sku) => this.usualPrice(sku));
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
  }

  /** Saves a bill of this kind. */
  protected abstract readonly saveMethod: string;
  /** Opens a bill from home. */
  protected abstract start(): Promise<void>;
  /** What this kind of bill adds, while nothing covers it. */
  protected abstract ownDeeds(): Deed[];
  /** What a piece costs without anything agreed. */
  protected abstract usualPrice(sku: Sku): number;

  get suspended() {
    return [...this.desk.suspended, ...this.otherDesk.suspended];
  }

  protected note(deed: string) {
    this.diary.push(deed);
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

  protected pressText(text: string) {
    return this.page.getByText(text, { exact: true }).filter({ visible: true }).first().click();
  }

  /** The lines of the bill, in the order in which it shows them. */
  protected get lineRows() {
    return this.left.getByTestId('bill-line');
  }

  protected shownBill() {
    return shownBill(
      this.page,
      this.parties.map(({ name }) => name),
    );
  }

  /** Waits until the screen shows what he has in his head. */
  async expectBill() {
    await expect.poll(() => this.shownBill()).toEqual(asShown(this.desk.bill));
  }

  // --- What he does

  /** Another piece of a style that comes back would have its discount. */
  private get newSkus() {
    const returned = this.desk.bill.lines.filter(({ num }) => num < 0);
    return this.skus.filter(({ code }) => !returned.some(({ sku }) => sku.code === code));
  }

  /** What he may be asked meanwhile, with his answer. */
  async answerQuestions() {
    const answers = {
      以下货品最近已盘点过: '重新盘点',
      以下货品的价格已变化: '保持原价',
      近期售出过同样的货品: '不是这件',
    };
    for (const [question, answer] of Object.entries(answers)) {
      const isAsked = this.page.getByText(question);
      await this.page.addLocatorHandler(isAsked, () => this.press(answer, this.dialog));
    }
  }

  async open() {
    await this.start();
    await this.expectBill();
  }

  async doSomething() {
    const deeds = [
      ...(this.desk.changed ? this.deedsOverLine() : [...this.commonDeeds(), ...this.ownDeeds()]),
      ...this.deedsBeside(),
      [1, this.narrow] satisfies Deed,
    ];
    const chances = deeds.flatMap(([times, deed]) => Array<() => Promise<void>>(times).fill(deed));
    await this.random.pick(chances).call(this);
    await this.expectBill();
  }

  private commonDeeds(): Deed[] {
    const deeds: Deed[] = this.newSkus.length ? [[5, this.scan]] : [];
    // His colleagues work here.
    if (!this.desk.isElsewhere) deeds.push([1, this.chooseStaff]);
    if (this.desk.bill.lines.length) deeds.push([3, this.openLine]);
    if (this.desk.isEmpty) return deeds;
    return [...deeds, [1, this.giveUp], [1, this.restart], [1, this.changeShop], [1, this.logOut]];
  }

  private async scan() {
    const skus = Array.from({ length: this.random.int(1, 3) }, () =>
      this.random.pick(this.newSkus),
    );
    this.note(`scans ${skus.map(({ name }) => name).join(', ')}`);
    await scan(this.page, ...skus.map(({ barcode }) => barcode));
    for (const sku of skus) this.desk.add(sku, 1);
  }

  private async chooseStaff() {
    const { bill } = this.desk;
    const name = this.random.pick(STAFF.filter((one) => one !== bill.staff));
    this.note(`leaves it to ${name}`);
    await this.press(new RegExp(`^(营业员|经办人)\\s*${bill.staff}`), this.left);
    await this.left.getByText(name, { exact: true }).click();
    bill.staff = name;
  }

  // --- Beside the bill

  private deedsBeside(): Deed[] {
    const { desk, hasTicks } = this;
    const deeds: Deed[] = [];
    const mayPick = !desk.beside.length || hasTicks;
    if (mayPick && this.skusToPick.length) deeds.push([4, this.pick]);
    if (desk.beside.length) deeds.push([3, this.take]);
    if (desk.beside.length && !hasTicks) deeds.push([1, this.leaveGrid]);
    return deeds;
  }

  private get skusToPick() {
    return this.newSkus.filter((one) => !this.desk.beside.some(({ sku }) => sku === one));
  }

  private async pick() {
    const { right } = this;
    const { beside } = this.desk;
    const sku = this.random.pick(this.skusToPick);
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
    this.desk.takeBeside();
  }

  private async leaveGrid() {
    this.note('goes back without it');
    await this.press('返回', this.right);
    await this.press('离开', this.dialog);
    this.desk.beside = [];
  }

  // --- Over a line

  private deedsOverLine(): Deed[] {
    const deeds: Deed[] = [
      [4, this.endLine],
      [1, this.leaveLine],
    ];
    // After a start a grid opens over the line, and not beside it.
    if (this.hasTicks || !this.desk.beside.length) deeds.push([1, this.restart]);
    return deeds;
  }

  /** Types into a field of a line that is being sold, and gives the line. */
  protected async typeOver(
    name: '数量' | '单价',
    value: (line: Line) => number,
    lines = this.desk.bill.lines.filter(({ num }) => num > 0),
  ) {
    const line = this.random.pick(lines);
    const shown = await this.shownBill();
    const place = Object.keys(shown?.lines ?? {}).indexOf(line.sku.name);
    await this.lineRows.nth(place).click();
    const typed = value(line);
    this.note(`types ${typed} as the ${name} of ${line.sku.name}`);
    await this.left.getByRole('textbox', { name, exact: true }).fill(String(typed));
    return { line, typed };
  }

  private async openLine() {
    const { desk, random } = this;
    if (!desk.bill.lines.some(({ num }) => num > 0)) return;
    const hasPrices = desk.bill.lines.some(({ price }) => price);
    if (random.chance(0.5) || !hasPrices) {
      const { line, typed } = await this.typeOver('数量', ({ num }) =>
        random.pick([1, 2, 3, 4, 5].filter((one) => one !== num)),
      );
      desk.changed = { sku: line.sku, num: typed - line.num };
    } else {
      const { line, typed } = await this.typeOver('单价', ({ sku, price }) => {
        const usual = Math.ceil(sku.price * (random.int(80, 99) / 100));
        return usual === price ? usual + 1 : usual;
      });
      desk.changed = { sku: line.sku, num: 0, price: typed };
    }
    if (random.chance(0.7)) await this.endLine();
  }

  private async endLine() {
    this.note('confirms the line');
    await this.press('确定', this.left);
    this.desk.takeChanges();
  }

  private async leaveLine() {
    this.note('leaves the line as it was');
    await this.press('返回', this.left);
    await this.press('离开', this.dialog);
    this.desk.changed = undefined;
  }

  // --- The bill as a whole

  /** Bills without a name are told apart by it, and a draft that has it has everything before it. */
  private async writeRemark() {
    const { bill } = this.desk;
    this.remarks += 1;
    bill.remark = `第${this.remarks}单`;
    await this.left.getByPlaceholder('请输入备注').fill(bill.remark);
    return bill.remark;
  }

  private async giveUp() {
    this.note('gives the bill up');
    const { bill, beside, stored: had } = this.desk;
    await this.press('返回', this.left);
    const isAsItWas =
      had && !had.draft && !beside.length && isDeepStrictEqual(asShown(had), asShown(bill));
    if (!isAsItWas) await this.press(/^(离开|确定)$/, this.dialog);
    this.desk.giveUp();
    // He is asked about what lies beside the bill first.
    const isUnclear = this.page.getByText('上次提交没有收到结果');
    await this.page.addLocatorHandler(isUnclear, () => this.press('返回', this.dialog));
    await this.goHome();
    await this.page.removeLocatorHandler(isUnclear);
    await this.open();
  }

  /** From wherever no bill is open. */
  protected async goHome() {
    await this.press('首页');
  }

  // --- Interruptions

  private async restart() {
    this.note('starts the application anew');
    await this.endApplication();
    await this.comeBack();
  }

  /** What is written last is in no older draft. */
  private async writeNumber() {
    const { changed, changedLine: line } = this.desk;
    if (!changed || !line) throw new Error('No line is open');
    this.remarks += 1;
    const num = 10 + this.remarks;
    const field = this.left.getByRole('textbox', { name: '数量', exact: true });
    await field.fill(String(num));
    // A number that is still being typed goes with the application.
    await field.press('Tab');
    changed.num = num - line.num;
    return `"typed":{"num":${num},`;
  }

  private async endApplication() {
    const { desk } = this;
    const newest = desk.changed ? await this.writeNumber() : await this.writeRemark();
    const isKept = async () => (await stored(this.page)).replaceAll('\\', '').includes(newest);
    await expect.poll(isKept).toBe(true);
    await this.page.reload();
    desk.leaveAside();
  }

  private async comeBack() {
    await this.open();
    await this.expectOpenPages();
  }

  /** What was half done is there again, each on its side. */
  private async expectOpenPages() {
    const { beside, changed } = this.desk;
    const title = (name: string) => ({ name, exact: true });
    if (beside.length) {
      const num = beside.reduce((sum, one) => sum + one.num, 0);
      const sign = this.hasTicks
        ? this.right.getByText(`合计数量：${num}件`)
        : this.right.getByRole('heading', title('录入数量'));
      await sign.waitFor();
    }
    if (changed) await this.left.getByRole('heading', title('修改明细')).waitFor();
  }

  /** Each shop has its own bills. */
  private async changeShop() {
    const { otherDesk } = this;
    this.note(`goes to ${otherDesk.shop.name}`);
    await this.endApplication();
    await this.press('店铺菜单');
    await this.press('切换门店');
    await this.press(new RegExp(`^${otherDesk.shop.name}`));
    await expect(this.page.getByRole('heading', { name: '切换门店' })).toBeHidden();
    this.changeDesk();
    await this.comeBack();
  }

  private changeDesk() {
    [this.desk, this.otherDesk] = [this.otherDesk, this.desk];
  }

  /** Somebody logs in elsewhere and ends his session. */
  private async logOut() {
    this.note('is logged out');
    const body = {
      text: LOGGED_OUT,
      data: { newLoginTime: timeText(new Date(Date.now() + 60_000)) },
    };
    for (const { id } of sessionsOf(BOSS.userId)) {
      endSession(id);
      push({ type: 'KZMessageLoginInOtherDevice', body }, { sessionId: id });
    }
    await this.page.getByText(LOGGED_OUT).waitFor();
    await this.press('确定', this.dialog);
    await fillLogin(this.page);
    this.desk.leaveAside();
    // The day begins in the first shop.
    if (this.desk.isElsewhere) this.changeDesk();
    await this.comeBack();
  }

  private async narrow() {
    const width = this.random.pick([390, 800]);
    this.note(`looks at it ${width} wide`);
    await this.page.setViewportSize({ width, height: 844 });
    await this.expectBill();
    await this.page.setViewportSize(WIDE);
  }

  // --- Its end

  protected async suspend() {
    await this.writeRemark();
    const { bill } = this.desk;
    const { remark } = bill;
    this.note(`puts it aside as ${remark}`);
    await this.press('挂单', this.left);
    if (bill.coupon) await this.press('挂单', this.dialog);
    bill.coupon = undefined;
    this.desk.takeBeside();
    const find = () => records('pend', { flag: 1, rem: remark, shopId: this.desk.shop.id }, BOSS);
    await expect.poll(() => find().length).toBe(1);
    this.desk.suspend(find()[0].billNo);
  }

  protected async takeUp() {
    const had = this.random.pick(this.desk.suspended);
    this.note(`takes ${had.remark} up`);
    await this.press(/张挂单$/, this.left);
    await this.press(new RegExp(`${had.billNo}`), this.right);
    this.desk.takeUp(had);
    await this.expectOpenPages();
  }

  /** Confirms what stands there. Whether it arrives, and whether he hears of it, is another matter. */
  protected async save(button: string | RegExp, paid: BookedBill['paid'] = {}) {
    const shown = asShown(this.desk.bill);
    const lost = this.random.chance(0.3) && this.random.pick(['before', 'after'] as const);
    const isNewStart = lost && this.random.chance(0.5);
    if (lost) testControl.set(this.saveMethod, { drop: lost });
    await this.press(button);
    if (lost) {
      this.note(lost === 'before' ? 'the request is lost' : 'the answer is lost');
      await expect(this.page.getByText('保存结果未知')).toBeVisible();
      testControl.set(this.saveMethod);
      if (isNewStart) {
        this.note('starts the application anew');
        await this.page.reload();
        await this.start();
        if (lost === 'before') return this.desk.leaveAside();
      } else await this.press('再次确认', this.dialog);
    }
    const next = this.page.getByRole('button', { name: '再开一单', exact: true });
    await expect(next).toBeVisible();
    const billNo = await this.page
      .getByText(/^[A-Z]{2}\d{10}$/)
      .filter({ visible: true })
      .last()
      .innerText();
    this.note(`it is ${billNo}`);
    this.confirmed.set(billNo, { ...shown, shopId: this.desk.shop.id, paid });
    this.desk.save(billNo);
    if (isNewStart) this.desk.giveUp();
    await next.click();
  }
}
