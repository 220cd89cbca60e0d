import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { CheckApi } from './CheckApi';
import { CheckPlanOptions } from './checkPlans';

const saveKey = new SaveKey('quick check');
// Whoever has worked with plans since knows of one whose answer got lost: the next check is another.
EventBus.on(EventTypes.SYNC_CHECK_PLAN_LIST, () => saveKey.done());

/** Makes the plan to which a count of what is at hand belongs. */
export async function startQuickCheck() {
  const { shopId, unitId } = stores.commonStore;
  const plan = { shopId, invId: shopId, unitId, checkType: CheckPlanOptions.byDressCode };
  const { data } = await saveKey.save((hashKey) =>
    CheckApi.saveCheckPlan({ jsonParam: { ...plan, hashKey } }),
  );
  EventBus.emit(EventTypes.SYNC_CHECK_PLAN_LIST);
  return data;
}
