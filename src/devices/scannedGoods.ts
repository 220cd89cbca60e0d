import { ActionSheet } from '../components/popup/ActionSheet';
import { Toast } from '../components/popup/Toast';
import { withLoading } from '../components/popup/withLoading';
import { NumberUtl } from '../core/numbers/NumberUtl';
import { SystemParamKeys } from '../core/parameters/SystemParamKeys';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { listed } from '../core/texts/punctuation';
import { variantText } from '../core/texts/variantText';
import { DbSyncCore } from '../db/DbSyncCore';
import type { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { whyNoBill } from './whyNoBill';

type ShownGoods = Pick<GoodsItem, 'code' | 'name' | 'colorName' | 'sizeName' | 'unitName'>;

const SECONDS = 1.5;
const GOODS_TABLES = ['dres_style', 'dres_style_detail', 'dres_shop_sku', 'sc_dict'];

/** Many hangtags name the style alone: then somebody says which colour and size he has before him. */
async function findByStyle(code: string): Promise<GoodsItem | undefined> {
  const variants = await GoodsSvc.fetchStyleVariants(code);
  if (variants.length < 2) return variants[0];
  const title = `[${code}] ${variants[0].name}`;
  const options = variants.map(({ colorName, sizeName }) => variantText(colorName, sizeName));
  return new Promise((resolve, reject) => {
    ActionSheet.showActionSheetWithOptions(
      { title, options },
      (index) => resolve(variants[index]),
      () => reject(new Error('')),
    );
  });
}

/** What scanning goods for a bill has in common, with whatever it is scanned. */
export const scannedGoods = {
  /** How many last characters of a code may be left out. */
  trimNums: () =>
    NumberUtl.trimDigit(stores.commonStore.systemParam[SystemParamKeys.sc_barcode_trim_digit]),

  /** While a shop's goods come to the device for the first time, nobody can say that one is missing. */
  async find(code: string) {
    const search = async () =>
      (await GoodsSvc.fetchGoodsItemWithBarcode(code, scannedGoods.trimNums())) ??
      findByStyle(code);
    const found = await search();
    if (found || !(await DbSyncCore.isWholeSync())) return found;
    await withLoading(() => DbSyncCore.syncDataWithTypes(GOODS_TABLES));
    return search();
  },

  notFound: (code: string) => `${whyNoBill(code) ?? t('noMatchDressCode')}\n(${code})`,

  confirm({ code, name, colorName = '', sizeName = '', unitName }: ShownGoods, warning = '') {
    const goods = [`[${code}] ${name}`, colorName, sizeName];
    const words = [...goods, t('successToAdd', { unit: unitName }), warning].filter(Boolean);
    // The bill's lines with their amounts stay to be seen.
    Toast.showAtTop(listed(words, '，'), SECONDS);
  },
};
