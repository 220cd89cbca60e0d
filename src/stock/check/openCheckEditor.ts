import { BillRecordType } from '../../bill/BillRecordType';
import { BillModel } from '../../bill/editor/BillModel';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CountedPlan } from './CheckBillEditorStore';
import type { CheckPlanDetailStore } from './CheckPlanDetailStore';
import type { LoadedCheck } from './checkPlans';

/** A saved count as the editor takes it up. */
export function editableCheck(bill: LoadedCheck) {
  const { id, ver, shopId, deliver, rem, proDate, billNo, totalNum, vxCaption } = bill;
  const model = new BillModel({
    id,
    ver,
    shopId,
    rem,
    proDate,
    billNo,
    totalNum,
    ownerId: deliver,
    compId: 0,
    totalMoney: 0,
    flag: 1,
    srcType: BillRecordType.NormalBill,
    vxCaption: { ownerId: vxCaption?.deliver ?? '' },
  });
  model.details = bill.billDetails.map(
    ({ tenantSpuId, colorId, sizeId, commitNum: num, stockNum, hasMoved, rem, dresCode }) => ({
      tenantSpuId,
      colorId,
      sizeId,
      num,
      stockNum,
      hasMoved,
      rem,
      spuCode: dresCode,
      price: 0,
      realPrice: 0,
      money: 0,
    }),
  );
  return model;
}

interface CheckToOpen {
  /** A saved count. */
  bill?: BillModel;
  readAnew?: () => Promise<BillModel>;
  /** The first pieces of a new one. */
  codes?: string[];
}

/** Opens the editor for a new count under a plan, or for a saved one. */
export function openCheckEditor(
  navigation: ScreenProps['navigation'],
  { planID: id, checkBasicInfo, scope, clearsUncounted }: CheckPlanDetailStore,
  { bill, readAnew, codes }: CheckToOpen = {},
) {
  const { billNo = '', movedSpuIds } = checkBasicInfo;
  const plan: CountedPlan = { id, billNo, scope, movedSpuIds, clearsUncounted };
  navigation.navigate('CheckBillEditor', {
    plan,
    codes,
    ...(bill ? { type: 'edit', data: bill, readAnew } : { type: 'add' }),
  });
}
