import type { Page } from '@playwright/test';
import { Clerk, type Deed } from './Clerk';
import { type Sku, shopsOfDay, skusOfDay } from './dayInShop';

/** Sends goods from shop to shop. */
export class Sender extends Clerk {
  protected readonly saveMethod = 'vx-rofa-saveTransfersBill';

  constructor(page: Page, seed: number, hasTicks: boolean) {
    super(page, skusOfDay(hasTicks), shopsOfDay(), seed, hasTicks);
  }

  protected async start() {
    for (const name of ['货品', '货品列表', '调拨']) await this.pressText(name);
    await this.press('新增');
  }

  protected usualPrice({ cost }: Sku) {
    return cost;
  }

  protected ownDeeds() {
    const { bill, isEmpty } = this.desk;
    const deeds: Deed[] = [];
    if (!bill.party) deeds.push([2, this.chooseShop]);
    else if (!isEmpty) deeds.push([5, this.send]);
    return deeds;
  }

  private async chooseShop() {
    const { shop, bill } = this.desk;
    bill.party = this.random.pick(this.parties.filter(({ id }) => id !== shop.id));
    this.note(`sends to ${bill.party.name}`);
    await this.left.getByText('选择', { exact: true }).click();
    await this.page.getByText(bill.party.name, { exact: true }).filter({ visible: true }).click();
  }

  private async send() {
    this.note('sends it');
    this.desk.takeBeside();
    await this.save('保存');
  }
}
