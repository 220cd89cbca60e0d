import { stores } from '../../core/stores';
import { BillApiSvc } from '../editor/BillApiSvc';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { SaleNumAndRepItem } from './SaleNumAndRepItem';

/** The customer's earlier sales of a style by colour and size, where the shop looks at them. */
export async function loadSaleHistory(store: SaleEditorStore, tenantSpuId: number) {
  const { customer, type, originData } = store;
  const { salesCheckBackNum, salesSecondsaleCheck } = stores.commonStore;
  const isWanted = salesCheckBackNum || salesSecondsaleCheck;
  if (!customer || !isWanted) return new Map<string, SaleNumAndRepItem>();
  const { data } = await BillApiSvc.loadSalesNumAndRep({
    jsonParam: {
      tenantSpuIds: [tenantSpuId],
      compId: customer.id,
      ...(type === 'edit' && { excludeBillId: originData?.main.id }),
    },
  });
  const items = (data?.rows ?? []).map((row) => new SaleNumAndRepItem(row));
  return new Map<string, SaleNumAndRepItem>(items.map((item) => [item.key, item]));
}
