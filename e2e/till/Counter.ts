import type { Page } from '@playwright/test';
import { records } from '../../server/core/records/record';
import { BOSS } from './books';
import { Clerk, type Deed } from './Clerk';
import { skusOfDay } from './dayInShop';

/** Counts what is there. */
export class Counter extends Clerk {
  protected readonly saveMethod = 'vx-rofa-saveCheckBill';

  private readonly plans = new Map<number, string>();

  constructor(page: Page, seed: number, hasTicks: boolean) {
    super(page, skusOfDay(hasTicks), [], seed, hasTicks);
  }

  /** What was counted belongs to the plan with which he began in the shop. */
  protected async start() {
    const shopId = this.desk.shop.id;
    const plan = this.plans.get(shopId);
    if (plan) {
      for (const name of ['货品', '货品列表', '盘点计划', plan]) await this.pressText(name);
    } else {
      for (const name of ['快捷功能', '盘点', '快速盘点']) await this.press(name);
    }
    await this.press('新增盘点单');
    this.plans.set(shopId, records('checkPlan', { shopId }, BOSS).slice(-1)[0].billNo);
  }

  protected usualPrice() {
    return 0;
  }

  protected override get lineRows() {
    const { left, hasTicks } = this;
    return hasTicks
      ? left.getByTestId('check-goods')
      : left.getByTestId('check-sku').filter({ hasNotText: '颜色' });
  }

  protected ownDeeds() {
    const deeds: Deed[] = [];
    if (!this.desk.isEmpty) deeds.push([4, this.finish]);
    return deeds;
  }

  private async finish() {
    this.note('has counted');
    this.desk.takeBeside();
    await this.save('保存');
  }
}
