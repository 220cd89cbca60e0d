import { compareStructural, reaction } from 'mobx';
import { withLoading } from '../../../components/popup/withLoading';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { mayUsePriceType } from '../../../core/rights/mayUsePriceType';
import { stores } from '../../../core/stores';
import { DbSyncCore } from '../../../db/DbSyncCore';
import { followsCustomer, guestDiscount } from '../usualDiscount';
import { renewCustomer } from './chooseCustomer';
import type { SaleEditor } from './SaleEditor';

const OFFERS_CHANGED = [
  EventTypes.FR_SAVE_SUCCESS,
  EventTypes.COUNT_LIMIT_ACT_UPDATE,
  EventTypes.BUY_X_FREE_Y_ACT_UPDATE,
  EventTypes.COMMON_ACT_UPDATE,
  EventTypes.TIME_LIMIT_DISCOUNT_UPDATE,
];

const CUSTOMER_CHANGED = [
  EventTypes.SYNC_CUSTOMER,
  EventTypes.CHANGE_VIP_BIND,
  EventTypes.COUPONS_TIMECARDS_REFRESH,
];

/** Nobody waits longer at the till for what may not have changed at all. */
const PATIENCE_MS = 2000;

/**
 * Lets an open sale follow the shop's offers and its customer's terms, whoever changes them beside it. One
 * that went out without an answer stays as it is: its coupons may be used up by the sale itself.
 */
export class TermsWatch {
  private renewal?: Promise<unknown>;

  constructor(private readonly editor: Pick<SaleEditor, 'store' | 'readOffers'>) {}

  start() {
    for (const event of OFFERS_CHANGED) EventBus.on(event, this.readOffers);
    for (const event of CUSTOMER_CHANGED) EventBus.on(event, this.renewCustomer);
    const stopFollowing = this.followSettings();
    return () => {
      stopFollowing();
      for (const event of OFFERS_CHANGED) EventBus.off(event, this.readOffers);
      for (const event of CUSTOMER_CHANGED) EventBus.off(event, this.renewCustomer);
    };
  }

  /** A sale that waits for its first piece gets what the shop's settings say by then, as its customer does. */
  private followSettings() {
    const { store } = this.editor;
    return reaction(
      () => ({
        discount: guestDiscount(),
        goodsPriceType: stores.commonStore.sellingPriceType,
        isCustomers: followsCustomer(),
      }),
      ({ discount, goodsPriceType }, former) => {
        if (!store.isEmpty || store.isFilling || store.sent) return;
        if (store.customer) {
          store.buyer.followSettings();
          return;
        }
        store.ownDiscount = discount;
        const isUsual = store.goodsPriceType === former.goodsPriceType;
        if (isUsual && mayUsePriceType(goodsPriceType)) store.goodsPriceType = goodsPriceType;
      },
      { equals: compareStructural },
    );
  }

  /** Takes in what the server has just told of other tills. */
  async follow() {
    const { promotions, buyer, sent } = this.editor.store;
    if (sent) return;
    if (promotions.areOutdated) await this.readOffers();
    if (!buyer.isOutdated) return;
    await Promise.all([
      DbSyncCore.syncDataWithType('sc_user_cust').catch(() => undefined),
      stores.priceTypeStore.getPriceItems(),
    ]);
    await this.renewCustomer();
  }

  /** The same before the payment, when the last answer is too old to tell. */
  async settle() {
    const { promotions, sent } = this.editor.store;
    if (sent) return;
    const pause = new Promise((resolve) => setTimeout(resolve, PATIENCE_MS));
    const news = promotions.hearNews().catch(() => undefined);
    // The payment waits for its coupons anyway, and one that is gone is told before.
    const { length } = promotions.usedCoups;
    await withLoading(() => (length ? news : Promise.race([news, pause])));
    await this.follow();
    await this.renewal;
  }

  /** Promotions hold for today only. */
  private readOffers = async () => {
    const { isOrder, isOfToday, sent } = this.editor.store;
    if (!sent && !isOrder && isOfToday) await this.editor.readOffers();
  };

  /** One change is told by several events. */
  private renewCustomer = async () => {
    if (this.editor.store.sent) return;
    this.renewal ??= renewCustomer(this.editor.store).finally(() => {
      this.renewal = undefined;
    });
    await this.renewal;
  };
}
