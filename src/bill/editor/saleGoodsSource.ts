import type { BillDetailItem } from './BillDetailItem';
import type { CoreBillEditorStore } from './CoreBillEditorStore';
import { ignoreSaleActionFailure } from './createSaleTrackingBridge';
import { GOODS_SOURCES } from './SaleBillTracking';

interface CommittedLine {
  item?: BillDetailItem;
  isGift?: boolean;
}

const kindOf = ({ item, isGift }: CommittedLine) => {
  if (isGift) return 'gift';
  return Number(item?.num) < 0 ? 'return' : 'sale';
};

/** Reports lines that went onto a sale, by how they were found. */
export function trackSaleGoodsCommitted(
  { tracking }: CoreBillEditorStore,
  entries: readonly CommittedLine[],
  source?: string,
) {
  if (!source || !GOODS_SOURCES.includes(source)) return;
  try {
    const lines = entries.filter(({ item }) => item?.num);
    const labels = lines.map((line) => `${source}_${kindOf(line)}`);
    for (const label of new Set(labels)) {
      ignoreSaleActionFailure(tracking.trackSaleFeatureApply('goods_add', label));
    }
  } catch {
    // Nobody's sale fails for the sake of a report.
  }
}
