import { DictSvc } from '../../db/DictSvc';

/** Fetches beforehand what the first grid would wait for. One that is opened earlier asks by itself. */
export async function prepareGrids() {
  await Promise.allSettled([
    DictSvc.getAllColorItemsWithCache(),
    DictSvc.getAllSizeItemsWithCache(),
    import('./GroupGoodsSelectionScreen'),
    import('./DiffPriceGroupGoodsSelScreen'),
  ]);
}
