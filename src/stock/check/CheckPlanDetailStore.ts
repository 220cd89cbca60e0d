import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import { withConsent } from '../../bill/refund/withConsent';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../components/list/ListBaseStore';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { asSeen } from '../../core/saving/asSeen';
import { SaveKeys, type SeenRecord } from '../../core/saving/SaveKeys';
import { stores } from '../../core/stores';
import { CheckApi } from './CheckApi';
import { type CheckBill, type CheckPlan, CheckPlanOptions, scopeOfPlan } from './checkPlans';

/** What is known of a plan before it is loaded, so that its page has a head at once. */
interface KnownPlan {
  billNo?: string;
  date?: string;
  operator?: string;
}

type Step = (params: { jsonParam: SeenRecord & { hashKey: string } }) => Promise<unknown>;

/** All pages that show plans or counts read them again. */
const tellPages = () => EventBus.emit(EventTypes.SYNC_CHECK_PLAN_LIST);

/** One plan with the bills on which goods were counted for it. */
export class CheckPlanDetailStore extends ListBaseStore<CheckBill> {
  checkBasicInfo: Partial<CheckPlan>;
  private readonly saveKeys = new SaveKeys('check', tellPages);

  constructor(
    readonly planID: number,
    { billNo = '', date = '', operator = '' }: KnownPlan = {},
  ) {
    super();
    this.checkBasicInfo = { billNo, proDate: date, vxCaption: { createdBy: operator } };
    makeObservable(this, { checkBasicInfo: observableRef, scope: computed });
  }

  get scope() {
    return scopeOfPlan(this.checkBasicInfo);
  }

  get isCurrShopOrder() {
    return this.checkBasicInfo.shopId === stores.commonStore.shopId;
  }

  /** What nobody counts is set to 0 when the plan is processed. */
  get clearsUncounted() {
    return Number(this.checkBasicInfo.checkType) !== CheckPlanOptions.byDressCode;
  }

  override formData(): ListParams {
    return { jsonParam: { id: this.planID } };
  }

  async executeRequest(params: ListParams): Promise<ListResponse<CheckBill>> {
    const response = await CheckApi.fetchCheckPlanDetail(params);
    runInAction(() => {
      this.checkBasicInfo = response.data.main;
    });
    return response;
  }

  // --- What can be done with it

  /** Makes the stock agree with what was counted, on this day in the books. */
  async deal(seen: SeenRecord, bizDate: string) {
    await withConsent((consent) =>
      this.take(seen, 'deal', ({ jsonParam }) =>
        CheckApi.dealCheckPlan({
          jsonParam: { ...jsonParam, ...(consent && { consent }) },
          bizDate,
        }),
      ),
    );
    EventBus.emit(EventTypes.REFRESH_GOODS_INV);
  }

  cancel(seen: SeenRecord) {
    return this.take(seen, 'cancel', CheckApi.cancellationCheckPlan);
  }

  async rollBack(seen: SeenRecord) {
    await this.take(seen, 'rollBack', CheckApi.rollBackCheckPlan);
    EventBus.emit(EventTypes.REFRESH_GOODS_INV);
  }

  copy(seen: SeenRecord) {
    return this.take(seen, 'copy', CheckApi.copyCheckPlan);
  }

  deleteCheckBill(seen: SeenRecord) {
    return this.take(seen, 'delete', CheckApi.deleteCheckBill);
  }

  get seen() {
    return { id: this.planID, ver: this.checkBasicInfo.ver };
  }

  private async take(seen: SeenRecord, name: string, step: Step) {
    await asSeen(
      () => this.saveKeys.save(seen, name, (jsonParam) => step({ jsonParam })),
      () => {
        // It can have been pressed in a list, or on the page of a count.
        tellPages();
        return this.reload();
      },
    );
  }
}

/** A plan of a list: its page has all of the head at once. */
export function detailOf(plan: CheckPlan) {
  const store = new CheckPlanDetailStore(plan.id);
  store.checkBasicInfo = plan;
  return store;
}
