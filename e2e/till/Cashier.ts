import type { Page } from '@playwright/test';
import { records } from '../../server/core/records/record';
import { returnPriceOf } from '../../server/sale/returnPrice';
import { BOSS, type BookedBill } from './books';
import { Clerk, type Deed, WIDE } from './Clerk';
import { asShown, type Bill, cents, type Line } from './Desk';
import { COUPON, customersOfDay, type Party, type Sku, skusOfDay } from './dayInShop';
import { lineName } from './shownBill';

const ACCOUNTS = ['现金', '微信', '支付宝', '银行卡'];

/** Sells. */
export class Cashier extends Clerk {
  protected readonly saveMethod = 'vx-rofa-saveBill';

  constructor(page: Page, seed: number, hasTicks: boolean) {
    super(page, skusOfDay(hasTicks), customersOfDay(), seed, hasTicks);
  }

  protected async start() {
    await this.press('新增 销售');
  }

  protected usualPrice({ price }: Sku) {
    return price;
  }

  protected ownDeeds() {
    const { bill, isEmpty, suspended, isElsewhere } = this.desk;
    const deeds: Deed[] = [];
    // The customers are known here.
    // Prices that were kept for one customer are asked about with the next one.
    if (!isElsewhere && !bill.hasKeptPrices) deeds.push([2, this.chooseCustomer]);
    if (bill.lines.length) deeds.push([1, this.changeDiscount]);
    if (this.onlyOnes.length) deeds.push([1, this.takeBack]);
    const isCouponWorth = bill.party && !bill.coupon && asShown(bill).due > COUPON;
    if (isCouponWorth && !this.isOfDay(bill.billNo)) deeds.push([1, this.useCoupon]);
    if (!isEmpty) deeds.push([5, this.pay]);
    if (!isEmpty && !this.isOfDay(bill.billNo)) deeds.push([2, this.suspend]);
    if (isEmpty && suspended.length) deeds.push([4, this.takeUp]);
    const mayLeave = isEmpty && !bill.party;
    if (mayLeave && this.changeable.length) deeds.push([2, this.changeSaved]);
    if (mayLeave && this.returnable.length) deeds.push([1, this.returnSaved]);
    if (this.debtors.length) deeds.push([2, this.collectDebt]);
    return deeds;
  }

  private isOfDay(billNo = '') {
    return this.confirmed.has(billNo);
  }

  // --- On the bill

  /** What was paid for pieces that come back, if any were sold. */
  private paidFor({ sku, num }: Line) {
    if (num > 0) return undefined;
    const [tenantSpuId, colorId, sizeId] = sku.id;
    const { party, billNo } = this.desk.bill;
    const id = billNo && records('sale', { billNo }, BOSS)[0]?.id;
    return returnPriceOf({ tenantSpuId, colorId, sizeId, num, compId: party?.id, id }, BOSS);
  }

  private async chooseCustomer() {
    const { desk, left } = this;
    const { bill, suspended } = desk;
    const customer = this.random.pick(this.parties.filter((one) => one !== bill.party));
    this.note(`sells to ${customer.name}`);
    await this.press(bill.party ? new RegExp(`^${bill.party.name}`) : '选择客户', left);
    await this.page.getByPlaceholder('搜索姓名、手机号、备注').fill(customer.mobile);
    await left.getByText(customer.name, { exact: true }).click();
    const usualPriceOf = (line: Line) => this.paidFor(line) ?? desk.priceOf(line.sku);
    // What somebody agreed on stays, whoever buys.
    const usual = bill.lines.filter((line) => !line.isTyped && line.price === usualPriceOf(line));
    // Ticked goods have their price already; what is typed in a grid gets it with the bill.
    const ticked = (this.hasTicks ? desk.beside : []).filter(({ price }) => price === undefined);
    const former = ticked.map(({ sku }) => desk.priceOf(sku));
    // The first name makes nothing dearer: it brings its prices unasked.
    const isAsked = Boolean(bill.party);
    Object.assign(bill, { party: customer, coupon: undefined });
    for (const line of bill.lines) if (line.num < 0) line.price = usualPriceOf(line);
    const areOthers =
      usual.some((line) => line.price !== usualPriceOf(line)) ||
      ticked.some(({ sku }, index) => former[index] !== desk.priceOf(sku));
    const isRenewed = !bill.lines.length || !areOthers || !isAsked || this.random.chance(0.7);
    if (bill.lines.length && areOthers && isAsked) {
      this.note(isRenewed ? 'now at his prices' : 'still at the former prices');
      await this.press(isRenewed ? '重新取价' : '保持原价', this.dialog);
    }
    if (isRenewed) for (const line of usual) line.price = usualPriceOf(line);
    else for (const [index, one] of ticked.entries()) one.price = former[index];
    bill.hasKeptPrices = !isRenewed;
    const waits = suspended.some((one) => one.party === customer);
    if (!bill.lines.length && !bill.billNo && waits) await this.press('取消', this.dialog);
  }

  private async changeDiscount() {
    const { desk } = this;
    const percent = this.random.int(8, 10) * 10;
    this.note(`gives ${percent} %`);
    const field = this.left.getByRole('textbox', { name: '折扣', exact: true });
    await field.fill(String(percent));
    await field.press('Enter');
    if (desk.rate === percent / 100) return;
    const lines = desk.bill.lines.filter(
      (line) => !line.isTyped && this.paidFor(line) === undefined,
    );
    const kept = new Set(lines.filter(({ sku, price }) => price !== desk.priceOf(sku)));
    desk.bill.rate = percent / 100;
    for (const line of lines) {
      const { sku, price } = line;
      line.price = kept.has(line) ? Math.min(price, sku.price * desk.bill.rate) : desk.priceOf(sku);
    }
    for (const one of desk.beside) one.price = undefined;
  }

  /** Lines that are sold without any other goods of their style. */
  private get onlyOnes() {
    const { bill, beside } = this.desk;
    const codes = [...bill.lines, ...beside].map(({ sku }) => sku.code);
    return bill.lines.filter(
      ({ sku, num }) => num > 0 && codes.filter((code) => code === sku.code).length === 1,
    );
  }

  /** A line becomes what the customer brings back. */
  private async takeBack() {
    const { desk, random } = this;
    const { line, typed } = await this.typeOver('数量', () => -random.int(1, 3), this.onlyOnes);
    await this.press('确定', this.left);
    const { lines } = desk.bill;
    lines.splice(lines.indexOf(line), 1);
    const back = desk.add(line.sku, typed, line.price);
    back.price = this.paidFor(back) ?? back.price;
  }

  private async useCoupon() {
    this.note('takes a coupon');
    await this.press('选择优惠券', this.left);
    await this.page
      .getByRole('checkbox', { name: `减${COUPON}元` })
      .first()
      .click();
    await this.press('确定', this.left);
    this.desk.bill.coupon = COUPON;
  }

  // --- Paying

  private async pay() {
    const { desk } = this;
    await this.press(/^去(收|退)款$/, this.left);
    desk.takeBeside();
    await this.expectBill();
    const { due } = asShown(desk.bill);
    const isNew = !this.isOfDay(desk.bill.billNo);
    const paid =
      due > 0 && isNew && this.random.chance(0.25)
        ? await this.enterOnPage()
        : await this.enterOnSheet(due);
    // A changed bill of which nothing more has to be paid is merely saved.
    await this.save(/^(确认|保存$)/, paid);
  }

  /** The page with everything else that can be paid, and with the same fields on a phone. */
  private async enterOnPage(): Promise<BookedBill['paid']> {
    const { page, random } = this;
    const { party } = this.desk.bill;
    await this.press('更多', this.dialog);
    const debts = party && this.owes(party) > 0 && random.chance(0.6);
    if (debts) await page.getByRole('switch', { name: /^还款/ }).click();
    const account = random.pick(['微信', '支付宝', '银行卡']);
    this.note(`is paid on the page by ${account}${debts ? ', with his debts' : ''}`);
    await page.setViewportSize({ width: 390, height: 844 });
    await page.getByText(account, { exact: true }).filter({ visible: true }).click();
    // A bill whose answer got lost is still paid as it was confirmed.
    const paid: BookedBill['paid'] = {};
    for (const name of ACCOUNTS) {
      const field = page.getByRole('textbox', { name, exact: true }).filter({ visible: true });
      const money = (await field.count()) ? Number(await field.inputValue()) : 0;
      if (money) paid[name] = money;
    }
    await page.setViewportSize(WIDE);
    return paid;
  }

  /** The whole amount on one account, on two, or not all of it yet. */
  private async enterOnSheet(due: number) {
    const { random, dialog } = this;
    const first = random.pick(ACCOUNTS);
    const second = random.pick(ACCOUNTS.filter((one) => one !== first));
    const part = Math.floor(Math.abs(due) / random.int(2, 5));
    const isSplit = part > 0 && random.chance(0.4);
    const isOwed = due > 0 && this.desk.bill.party && random.chance(0.3);
    // What was paid for it before.
    const isPaid = this.isOfDay(this.desk.bill.billNo);
    if (isPaid) await this.press(/^(不收款|存入余额|暂不退款)$/, dialog);
    if (isOwed && !isSplit) {
      this.note('isn’t paid yet');
      await this.press('不收款', dialog);
      return {};
    }
    await this.press(first, dialog);
    if (isSplit) {
      await dialog.getByRole('textbox', { name: first, exact: true }).fill(String(part));
      if (!isOwed) await this.press(second, dialog);
    }
    this.note(`is paid ${due} by ${[first, isSplit && part, isSplit && !isOwed && second].join()}`);
    return this.shownMoney(due);
  }

  /** What the sheet says about each account. */
  private async shownMoney(due: number): Promise<BookedBill['paid']> {
    const texts = await this.dialog.innerText();
    return Object.fromEntries(
      [...texts.matchAll(/(\S+)：\s*¥([\d,.]+)/g)]
        .filter(([, name]) => ACCOUNTS.includes(name))
        .map(([, name, amount]) => [name, Math.sign(due) * Number(amount.replaceAll(',', ''))]),
    );
  }

  // --- Debts

  private owes({ name }: Party) {
    const own = [...this.confirmed.values()].filter(({ party }) => party === name);
    return cents(
      own.reduce((sum, { due, paid }) => {
        const money = Object.values(paid).reduce((all, amount) => all + amount, 0);
        return sum + due - money;
      }, 0),
    );
  }

  private get debtors() {
    return this.desk.isElsewhere ? [] : this.parties.filter((one) => this.owes(one) > 0);
  }

  /** Beside whatever is open. */
  private async collectDebt() {
    const { random, right } = this;
    const customer = random.pick(this.debtors);
    const money = random.chance(0.5) ? this.owes(customer) : Math.ceil(this.owes(customer) / 2);
    const account = random.pick(ACCOUNTS);
    this.note(`${customer.name} pays ${money} of his debts by ${account}`);
    await this.page.getByRole('search').filter({ visible: true }).click();
    await right.getByPlaceholder('搜索货品、客户、功能').fill(customer.mobile);
    await right.getByText(customer.name, { exact: true }).click();
    await this.press('收款', right);
    await right.getByRole('textbox', { name: account, exact: true }).fill(String(money));
    await this.press(/^确认收款/, right);
    const billNo = await right.getByText(/^XS\d{10}$/).innerText();
    this.confirmed.set(billNo, {
      shopId: this.desk.shop.id,
      lines: {},
      due: 0,
      party: customer.name,
      staff: '李木子',
      remark: '',
      paid: { [account]: money },
    });
    await this.press('完成', right);
    await this.press('返回', right);
    await this.press('返回', right);
  }

  // --- Bills of the day

  /** One with a coupon stays as it is, and so does one of which something came back. */
  private get changeable() {
    return this.desk.saved.filter(({ coupon }) => !coupon);
  }

  /** What came back on the sale itself has a share in its points. Money for all of it goes back as it came. */
  private get returnable() {
    const isMore = ({ lines }: Bill) => lines.length > 1 || lines[0].num > 1;
    return this.changeable.filter((bill) => isMore(bill) && bill.lines.every(({ num }) => num > 0));
  }

  private async openSaved(had: Bill) {
    // While the next bill is being prepared nobody leaves.
    await this.left.getByText('扫描条码或选择货品').waitFor();
    await this.press('返回', this.left);
    await this.goHome();
    await this.pressText('销售');
    const row = this.page.getByTestId('history-bill').filter({ hasText: had.billNo });
    await row.filter({ visible: true }).click();
  }

  private async changeSaved() {
    const had = this.random.pick(this.changeable);
    this.note(`changes ${had.billNo}`);
    await this.openSaved(had);
    await this.press('编辑', this.right);
    this.desk.takeUp(had);
  }

  /** A piece of a saved sale comes back, for what was paid for it. */
  private async returnSaved() {
    const { desk, right, random } = this;
    const had = random.pick(this.returnable);
    const { sku, price } = random.pick(had.lines);
    this.note(`takes ${sku.name} of ${had.billNo} back`);
    await this.openSaved(had);
    await this.press('退货', right);
    const name = [sku.size, sku.color, sku.code].join(' · ');
    await right.getByRole('checkbox').filter({ hasText: name }).click();
    await this.press('退货(1)', right);
    const account = random.pick(ACCOUNTS);
    await this.press(account, right);
    const money = Number(
      await right.getByRole('textbox', { name: account, exact: true }).inputValue(),
    );
    await this.press('确认退款', right);
    await this.page.getByText('退款成功').waitFor();
    const [{ billNo }] = records('sale', { shopId: desk.shop.id }, BOSS).slice(-1);
    this.confirmed.set(billNo, {
      shopId: desk.shop.id,
      lines: { [lineName(sku.name, -1)]: `-1 × ${cents(price)}` },
      due: -cents(price),
      party: had.party?.name ?? '',
      staff: had.staff,
      remark: '',
      paid: money ? { [account]: -money } : {},
    });
    desk.saved.splice(desk.saved.indexOf(had), 1);
    await this.goHome();
    desk.giveUp();
    await this.start();
  }
}
