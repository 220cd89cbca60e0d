import { BillRecordType } from '../../bill/BillRecordType';
import { BillModel } from '../../bill/editor/BillModel';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { stores } from '../../core/stores';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CheckScope, LoadedCheck } from './checkPlans';

interface Plan {
  id: number;
  billNo: string;
  scope: CheckScope;
}

/** A saved count as the editor takes it up. */
export function editableCheck(bill: LoadedCheck) {
  const { id, ver, shopId, deliver, rem, proDate, billNo, totalNum, vxCaption } = bill;
  const model = new BillModel({
    ...{ id, ver, shopId, rem, proDate, billNo, totalNum, ownerId: deliver },
    ...{ compId: 0, totalMoney: 0, flag: 1, srcType: BillRecordType.NormalBill },
    vxCaption: { ownerId: vxCaption?.deliver ?? '' },
  });
  model.details = bill.billDetails.map(
    ({ tenantSpuId, colorId, sizeId, commitNum: num, stockNum, rem, dresCode }) => ({
      ...{ tenantSpuId, colorId, sizeId, num, stockNum, rem, spuCode: dresCode },
      ...{ price: 0, realPrice: 0, money: 0 },
    }),
  );
  return model;
}

/**
 * Opens the editor for a new count under a plan, or for a saved one. What was counted there before the
 * application was killed comes back; another count takes its place only if the user agrees.
 */
export async function openCheckEditor(
  navigation: ScreenProps['navigation'],
  plan: Plan,
  bill?: BillModel,
) {
  const { checkEditorStore } = stores;
  const draft: Json = await checkEditorStore.loadFormCacheData();
  const isWanted = Number(draft?.planId) === plan.id && (!bill || draft.main.id === bill.main.id);
  if (draft && !isWanted) {
    const message = t('otherPlanDraft', { billNo: draft.planNo, count: draft.details.length });
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    await checkEditorStore.forceCleanCache();
  }
  if (!navigation.isFocused()) return;
  checkEditorStore.openPlan(plan);
  const isFresh = bill && !isWanted;
  navigation.navigate('CheckBillEditor', isFresh ? { type: 'edit', data: bill } : { type: 'add' });
}
