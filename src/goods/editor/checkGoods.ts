import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { DictSvc } from '../../db/DictSvc';
import { MOST_SALE_DAYS } from '../saleDays';
import type { GoodsEditStore } from './GoodsEditStore';

function refuse(key: TextKey, params?: Record<string, string>): never {
  throw new Error(t(key, params));
}

/** Who has chosen only one of both reads what stands for goods that come in a single other. */
async function checkSpecs(missing: number) {
  if (!missing) return;
  const { spec1, spec2 } = stores.commonStore;
  const isColor = missing === 1;
  const single = await (isColor ? DictSvc.getNoColorItem() : DictSvc.getNoSizeItem());
  if (missing < 3 && single.codeName) {
    const spec = (isColor ? spec1 : spec2).name;
    refuse('chooseSpecOrSingle', { spec, single: single.codeName });
  }
  refuse('firstSelSpcName', { specName1: spec1.name, specName2: spec2.name });
}

/** Throws what is to be corrected before a style is saved. */
export async function checkGoods(store: GoodsEditStore) {
  const { type, spuGroups, layout, handBack, stockNum } = store;
  const value = (key: string) => store.getPropertyFormValue(key);
  if (spuGroups.length > 1 && !value('spuGroups')) refuse('goodsGroupCantBeNull');
  const showsName = layout.goodsUIItems.get('name')?.enableShow;
  if (showsName && !String(value('name') ?? '').trim()) refuse('addCheckTips');
  await checkSpecs(store.checkSpec());
  const days = value('saleCycle');
  const saleDays = typeof days === 'boolean' ? 0 : Number.parseInt(String(days ?? 0), 10);
  // What the goods have already stays, and may not be there to change.
  const isEntered = days !== store.originalData?.spuExtraDto.saleCycle;
  if (isEntered && (saleDays < 0 || saleDays > MOST_SALE_DAYS)) refuse('inputSaleDays');
  const reminds =
    LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.GOODS_INIT_STOCK_REMIND) === '1';
  // The page asks whether that is meant.
  if (reminds && type === 'add' && !handBack.isServing && !stockNum) {
    throw new Error('remindAlertError');
  }
}
