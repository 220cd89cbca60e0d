import { runInAction } from 'mobx';
import type { ScanPreview, StyleEdit, StyleRecord } from './ScanPreview';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';

const sentOf = ({ colorSizeDetails }: StyleRecord) =>
  JSON.stringify(
    colorSizeDetails.map(({ colorId, sizeId, num, price }) => [colorId, sizeId, num, price]),
  );

/** What the goods are called and sold for stays; how many there are and what they cost is the supplier's. */
function withoutRows({
  colorSizeFromScanPreviewMap: _rows,
  mergedQuantity: _num,
  detailPriceHasUpdate: _priced,
  ...edit
}: StyleEdit): StyleEdit {
  if (edit.userSavePrice) return edit;
  const { decidedPrices: _rated, ...others } = edit;
  return Object.fromEntries(Object.entries(others).filter(([key]) => !key.startsWith('stdprice')));
}

/**
 * Goes on with a supplier's bill as it is now. What was decided stays, but for numbers and costs of styles that
 * he has changed. Says whether he has changed anything that counts.
 */
export async function takeOverPreview(store: ScanStorageStoreV2, now: ScanPreview) {
  const { scanPrewData: before, userCustomEditSPUs, conflicts, prices, bill } = store;
  const sentBefore = new Map(
    before?.details.map((record) => [String(record.spuOrigId), sentOf(record)]),
  );
  const [isOtherMoney, changed] = runInAction(() => {
    store.scanPrewData = now;
    const changedStyles = store.styles.filter(
      ({ id, record }) => sentBefore.get(id) !== sentOf(record),
    );
    for (const { id } of changedStyles) {
      if (!sentBefore.has(id)) store.beginStyle(id);
      const edit = userCustomEditSPUs.get(id);
      if (edit) userCustomEditSPUs.set(id, withoutRows(edit));
      store.delSpuMap.delete(id);
      store.mergeSpuMap.delete(id);
    }
    conflicts.noteFirst();
    const isOther = (['favorMoney', 'otherCost'] as const).some(
      (name) => Number(before?.[name] ?? 0) !== Number(now[name] ?? 0),
    );
    return [isOther, changedStyles];
  });
  const isChanged =
    isOtherMoney || changed.length > 0 || before?.details.length !== now.details.length;
  if (!isChanged) return false;
  runInAction(() => {
    store._favorMoney = undefined;
    store._otherCost = undefined;
  });
  bill.payment.accounts.close();
  await Promise.all(changed.map((style) => prices.followPurPrice(style)));
  return true;
}
