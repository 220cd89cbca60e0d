import { BillType } from '../../bill/BillType';
import type { SaveReply } from '../../bill/editor/BillApiSvc';
import { StrideShopStockStore } from '../../bill/goodsRecords/StrideShopStockStore';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { type ShopBillForm, ShopBillStore } from '../shopBills/ShopBillStore';
import { askBillApi } from './askBillApi';

/** Goods that another shop of the business is asked for. */
export class ApplyGoodsEditStore extends ShopBillStore {
  readonly billType = BillType.APPLY;
  protected readonly draftKind = 'Apply';

  get title() {
    return t('demandRequisition');
  }

  override refusal() {
    return this.shop?.id ? super.refusal() : t('selTargetShop');
  }

  /** The one that would send them, as far as one may see its stock. */
  override get stockShopId() {
    return StrideShopStockStore.showMultiShopStock ? this.shop?.id : undefined;
  }

  /** The requisition as the server takes it. */
  applyFormData(form: ShopBillForm) {
    const { id, ver, hashKey, otherShopId, ownerId, proDate, rem, totalNum } = form.main;
    return {
      ...(id && { id, ver }),
      targetShopId: otherShopId,
      deliver: ownerId,
      bizDate: proDate,
      rem,
      totalNum,
      hashKey,
      billDetails: this.filledLines(form).map(
        ({ tenantSpuId, colorId, sizeId, num, rem: note }) => ({
          tenantSpuId,
          colorId,
          sizeId,
          num,
          rem: note,
        }),
      ),
    };
  }

  protected override send(form: ShopBillForm) {
    return askBillApi.commitApplyGoodsBill({ jsonParam: this.applyFormData(form) });
  }

  override updateList() {
    EventBus.emit(EventTypes.APPLY_GOODS_BILL_SUCCESS);
  }

  override billResult(response?: { data?: Partial<SaveReply> }) {
    return Object.assign(super.billResult(response), { transfersOutName: this.shop?.name ?? '' });
  }
}
