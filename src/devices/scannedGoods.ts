import { Toast } from '../components/popup/Toast';
import { t } from '../core/i18n';
import { NumberUtl } from '../core/NumberUtl';
import { SystemParamKeys } from '../core/SystemParamKeys';
import { stores } from '../core/stores';
import type { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';

type ShownGoods = Pick<GoodsItem, 'code' | 'name' | 'colorName' | 'sizeName' | 'unitName'>;

const SECONDS = 1.5;

/** What scanning goods for a bill has in common, with whatever it is scanned. */
export const scannedGoods = {
  /** How many last characters of a code may be left out. */
  trimNums: () =>
    NumberUtl.trimDigit(stores.commonStore.systemParam[SystemParamKeys.sc_barcode_trim_digit]),

  find: (code: string) => GoodsSvc.fetchGoodsItemWithBarcode(code, scannedGoods.trimNums()),

  notFound: (code: string) => `${t('noMatchDressCode')}\n(${code})`,

  confirm({ code, name, colorName = '', sizeName = '', unitName }: ShownGoods) {
    const goods = `[${code},${name}]${colorName},${sizeName}`;
    Toast.show(`${goods},${t('successToAdd', { unit: unitName })}`, SECONDS);
  },
};
