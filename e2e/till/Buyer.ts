import type { Page } from '@playwright/test';
import { Clerk, type Deed } from './Clerk';
import { type Sku, skusOfDay, suppliersOfDay } from './dayInShop';

/** Buys. */
export class Buyer extends Clerk {
  protected readonly saveMethod = 'vx-rofa-savePurchaseBill';

  constructor(page: Page, seed: number, hasTicks: boolean) {
    super(page, skusOfDay(hasTicks), suppliersOfDay(), seed, hasTicks);
  }

  protected async start() {
    await this.press('新增 进货');
    await this.press('手工开单');
  }

  protected usualPrice({ cost }: Sku) {
    return cost;
  }

  protected ownDeeds() {
    const { isEmpty, suspended } = this.desk;
    const deeds: Deed[] = [[2, this.chooseSupplier]];
    if (!isEmpty) deeds.push([2, this.suspend], [5, this.pay]);
    if (isEmpty && suspended.length) deeds.push([4, this.takeUp]);
    return deeds;
  }

  private async chooseSupplier() {
    const { left } = this;
    const { bill } = this.desk;
    const supplier = this.random.pick(this.parties.filter((one) => one !== bill.party));
    this.note(`buys from ${supplier.name}`);
    await this.press(bill.party ? new RegExp(`^${bill.party.name}`) : '选择供应商', left);
    await left.getByPlaceholder(/^搜索/).fill(supplier.name);
    await left.getByText(supplier.name, { exact: true }).click();
    bill.party = supplier;
  }

  private async pay() {
    const { desk, right } = this;
    await this.press('去付款', this.left);
    desk.takeBeside();
    await this.expectBill();
    const account = this.random.pick(['微信', '支付宝', '银行卡']);
    await right.getByText(account, { exact: true }).click();
    const field = right.getByRole('textbox', { name: account, exact: true });
    const isPart = desk.bill.party && this.random.chance(0.4);
    const due = Number(await field.inputValue());
    const money = isPart ? Math.ceil(due / 2) : due;
    if (isPart) await field.fill(String(money));
    this.note(`pays ${money} of ${due} by ${account}`);
    await this.save(/^确认付款/, { [account]: money });
  }
}
