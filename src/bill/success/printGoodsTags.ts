import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { labelsOf } from '../../goods/list/labelsOf';
import { operation } from '../../net/operation';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import type { BillResult } from '../editor/BillResult';
import { TransfersApi } from '../history/transfers/TransfersApi';
import type { SuccessPage } from './SuccessPage';

interface Line {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  num?: number;
  commitNum?: number;
}

const loadOrder = operation<{ details?: Line[] }>('vx-rofa-loadPurOrderDetail');

async function linesOf(type: BillType, { val: id = 0, isChain }: BillResult): Promise<Line[]> {
  if (isChain) return (await TransfersApi.syncChainBillDetails(id)).details ?? [];
  if (type !== BillType.TRANSFERS) {
    return (await loadOrder({ id, isPend: 0, wrapper: true })).data.details ?? [];
  }
  return (
    (await TransfersApi.syncBillDetails({ wrapper: true, jsonParam: { id } })).data.billDetails ??
    []
  );
}

/** Leads to labels for the goods of the saved bill, as many as there are pieces. */
export async function printGoodsTags({ navigation, route }: SuccessPage) {
  const { type, subtype, data } = route.params;
  if (type === BillType.PURCHASE && subtype !== BillSubType.PURCHASE_ORDER) {
    navigation.navigate('BillPrintBarCodeScreen', { billIds: data.ids ?? data.val });
    return;
  }
  try {
    const lines = await withLoading(() => linesOf(type, data));
    const counted = lines.map((line) => ({ ...line, num: Number(line.commitNum ?? line.num) }));
    navigation.navigate('PrintBarcodeScreen', labelsOf(counted));
  } catch (error) {
    showError(error);
  }
}
