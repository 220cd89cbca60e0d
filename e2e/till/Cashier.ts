import type { Page } from '@playwright/test';
import { records } from '../../server/core/record';
import { testControl } from '../../server/core/testControl';
import { expect } from '../shop';
import { BOSS, type PaidBill } from './books';
import { Clerk, type Deed } from './Clerk';
import { customersOfDay, type Sku, skusOfDay } from './dayInShop';
import { type ShownBill, shownBill } from './shownBill';

const SAVE = 'vx-rofa-saveBill';
const ACCOUNTS = ['现金', '微信', '支付宝', '银行卡'];

/** Sells. */
export class Cashier extends Clerk {
  /** What stood on the screen when "confirm" was pressed. */
  readonly confirmed: PaidBill[] = [];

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
    const { bill, beside, suspended, hasGoods } = this;
    const deeds: Deed[] = [[2, this.chooseCustomer]];
    if (bill.lines.length) deeds.push([1, this.changeDiscount]);
    if (hasGoods) deeds.push([2, this.suspend], [5, this.pay]);
    if (!bill.lines.length && !beside.length && suspended.length) deeds.push([4, this.takeUp]);
    return deeds;
  }

  private async chooseCustomer() {
    const { bill, suspended, left } = this;
    const customer = this.random.pick(this.parties.filter((one) => one !== bill.party));
    this.note(`sells to ${customer.name}`);
    await this.press(bill.party ? new RegExp(`^${bill.party.name}`) : '选择客户', left);
    await this.page.getByPlaceholder('搜索姓名、手机号、备注').fill(customer.mobile);
    await left.getByText(customer.name, { exact: true }).click();
    // Ticked goods have their price already; what is typed in a grid gets it with the bill.
    const ticked = this.hasTicks ? this.beside : [];
    const former = ticked.map(({ sku, price }) => price ?? this.priceOf(sku));
    Object.assign(bill, { party: customer, rate: customer.rate });
    const areOthers =
      bill.lines.some(({ sku, price }) => price !== this.priceOf(sku)) ||
      ticked.some(({ sku }, index) => former[index] !== this.priceOf(sku));
    const isRenewed = !bill.lines.length || !areOthers || this.random.chance(0.7);
    if (bill.lines.length && areOthers) {
      this.note(isRenewed ? 'now at his prices' : 'still at the former prices');
      await this.press(isRenewed ? '重新取价' : '保持原价', this.dialog);
    }
    if (isRenewed) for (const line of bill.lines) line.price = this.priceOf(line.sku);
    for (const [index, one] of ticked.entries()) one.price = isRenewed ? undefined : former[index];
    const waits = suspended.some((one) => one.party === customer);
    if (!bill.lines.length && !bill.billNo && waits) await this.press('取消', this.dialog);
  }

  private async changeDiscount() {
    const percent = this.random.int(8, 10) * 10;
    this.note(`gives ${percent} %`);
    const field = this.left.getByRole('textbox', { name: '整单折扣', exact: true });
    await field.fill(String(percent));
    await field.press('Enter');
    this.bill.rate = percent / 100;
    for (const line of this.bill.lines) line.price = this.priceOf(line.sku);
    for (const one of this.beside) one.price = undefined;
  }

  private async suspend() {
    await this.writeRemark();
    this.note(`puts it aside as ${this.bill.remark}`);
    await this.press('挂单', this.left);
    await this.press('确定', this.dialog);
    this.takeBeside();
    const { bill } = this;
    this.endBill();
    await this.expectBill();
    const [pended] = records('pend', { flag: 1, rem: bill.remark }, BOSS);
    this.suspended.push({ ...bill, draft: undefined, billNo: pended.billNo });
  }

  /** The sheet with the accounts, as it stands there. */
  private async shownPayment(): Promise<PaidBill> {
    const shown = (await shownBill(this.page, this.names)) as ShownBill;
    const texts = await this.dialog.innerText();
    const money = [...texts.matchAll(/(\S+)：\s*¥([\d,.]+)/g)]
      .filter(([, name]) => ACCOUNTS.includes(name))
      .map(([, name, amount]) => [name, Number(amount.replaceAll(',', ''))]);
    return { ...shown, paid: Object.fromEntries(money) };
  }

  private async pay() {
    await this.press('去收款', this.left);
    this.takeBeside();
    await this.expectBill();
    const account = this.random.pick(ACCOUNTS);
    await this.press(account, this.dialog);
    await expect(this.dialog).toContainText(`${account}：`);
    const shown = await this.shownPayment();
    this.note(`is paid ${shown.due} by ${account}`);
    const lost = this.random.chance(0.3) && this.random.pick(['before', 'after'] as const);
    if (lost) {
      this.note(lost === 'before' ? 'the request is lost' : 'the answer is lost');
      testControl.set(SAVE, { drop: lost });
    }
    await this.press(/^确认收款/, this.dialog);
    if (lost) {
      await this.page.getByText('保存结果未知').waitFor();
      testControl.set(SAVE);
      if (this.random.chance(0.5)) {
        this.note('starts the application anew');
        await this.page.reload();
        await this.start();
        if (lost === 'before') return this.leaveAside();
      } else await this.press('再次确认', this.dialog);
    }
    this.confirmed.push(shown);
    await this.press('再开一单', this.dialog);
    this.endBill();
  }
}
