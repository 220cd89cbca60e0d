import { loadSpecialGoods } from '../../core/loadSpecialGoods';
import { times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { SaleFormLine, SaleFormSpecial } from '../saleForm';

/** Stands on a sale for points that pay. */
export const SCORE_GOODS = '66666';
const FAVOR_GOODS = '00000';
const OTHER_COST_GOODS = '00008';

export async function specialGoods() {
  if (!stores.commonStore.specialGoods.length) await loadSpecialGoods();
  return stores.commonStore.specialGoods;
}

/** Points that pay stand on the bill like goods that are given back. */
export function scoreSpecials(money: number): SaleFormSpecial[] {
  const goods = stores.commonStore.specialGoods.find(({ code }) => code === SCORE_GOODS);
  return goods && money > 0 ? [{ matId: goods.id, price: money, money: -money, num: -1 }] : [];
}

/** On an order, wiped-off change and another fee stand on the bill like goods. */
export async function orderSpecials(favorMoney: number, otherCost: number) {
  const amounts: Record<string, number> = {
    [FAVOR_GOODS]: favorMoney,
    [OTHER_COST_GOODS]: otherCost,
  };
  if (!favorMoney && !otherCost) return [];
  return (await specialGoods())
    .filter(({ code }) => amounts[code])
    .map(({ id, code, negative }): SaleFormSpecial => {
      const num = negative === 1 ? -1 : 1;
      return { matId: id, num, price: amounts[code], money: times(num, amounts[code]) };
    });
}

/** Goods that lost their colour on this device can't be booked. */
export function assertComplete(details: readonly SaleFormLine[]) {
  const broken = details.filter(({ colorId }) => !colorId);
  if (!broken.length) return;
  const { isClothesIndustry, spec1 } = stores.commonStore;
  const codes = broken.map(({ spuCode }) => spuCode).join();
  const spec = isClothesIndustry ? spec1.name : t('specification');
  throw new Error(t('incompleteSaleLines', { codes, spec }));
}
