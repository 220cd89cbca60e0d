import type { BillDetailItem } from './BillDetailItem';
import type { CoreBillEditorStore } from './CoreBillEditorStore';
import { ignoreSaleActionFailure } from './createSaleTrackingBridge';
import { GOODS_SOURCES } from './SaleBillTracking';

interface CommittedLine {
  item?: BillDetailItem;
  isGift?: boolean;
}

const marks = new WeakMap<object, Set<string>>();

const isKnown = (source?: string): source is string => GOODS_SOURCES.includes(source ?? '');

const kindOf = ({ item, isGift }: CommittedLine) => {
  if (isGift) return 'gift';
  return Number(item?.num) < 0 ? 'return' : 'sale';
};

/** Reports lines that went onto a sale, by the given source or else by what was noted. */
export function trackSaleGoodsCommitted(
  { tracking }: CoreBillEditorStore,
  entries: readonly CommittedLine[],
  source?: string,
) {
  try {
    const labels = entries
      .filter(({ item }) => item?.num)
      .flatMap((entry) => {
        const sources = isKnown(source) ? [source] : [...(marks.get(entry.item as object) ?? [])];
        return sources.map((one) => `${one}_${kindOf(entry)}`);
      });
    for (const label of new Set(labels)) {
      ignoreSaleActionFailure(tracking.trackSaleFeatureApply('goods_add', label));
    }
  } catch {
    // Nobody's sale fails for the sake of a report.
  }
}
