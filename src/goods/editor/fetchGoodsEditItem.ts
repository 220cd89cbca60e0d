/*
 * Builds the rows of the goods editor as a Map from key to configuration, from fixed defaults and
 * from what the shop's stores say at the time of the call. Price types have to be there first,
 * because each available one becomes a row; without them the call fails. The trade and two
 * settings of the shop then decide which rows exist and which are shown at first. A later change
 * of these needs a new call.
 */
import { loadInBackground } from '../../core/loading/loadAgain';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { MOST_SALE_DAYS } from '../saleDays';
import type { EditUIType, GoodsItemConfigModel } from './GoodsItemConfigModel';
import { specsTitle } from './specsTitle';

type Row = Partial<GoodsItemConfigModel> & { title?: string };

const MOST_MONEY = 999_999_999;

/**
 * The extra settings are spread last and win over the defaults: a row is shown, can be hidden and
 * can be edited unless they say otherwise.
 */
const item = (key: string, uiType: EditUIType, title: string, more: Row = {}) => ({
  key,
  uiType,
  title,
  enableShow: true,
  enableHidden: true,
  editEnable: true,
  ...more,
});

/**
 * An amount with decimals between 0 and 999,999,999, unless the extra settings give other limits.
 */
const price = (key: string, title: string, more: Row = {}) =>
  item(key, 'input', title, {
    type: 'num',
    enableFloat: true,
    numberMinLimit: 0,
    numberMaxLimit: MOST_MONEY,
    ...more,
  });

/**
 * The prefix keeps the gap's key apart from a row's: gap('name') and item('name') would otherwise
 * share one entry of the Map, and the gap would be lost.
 */
const gap = (name: string) => item(`gap-${name}`, 'emptyLine', '', { enableHidden: false });

/** What few shops enter stays away until the shop wants it, or works by it. */
const rare = { enableShow: false };
/**
 * Says nothing of enableShow, which stays true by the default of item; what it takes away is the
 * possibility to hide the row.
 */
const always = { enableHidden: false };

const rareChoices = (rows: [key: string, title: TextKey][]) =>
  rows.map(([key, title]) => item(key, 'choice', t(title), rare));

/** Every row that the goods editor can have, in their order, as a shop sees them at first. */
export async function fetchGoodsEditItem(): Promise<Map<string, GoodsItemConfigModel>> {
  const { commonStore, priceTypeStore } = stores;
  // Loaded when no price types are there yet. The second look is needed because the call can end
  // without having filled them.
  if (!priceTypeStore.priceItems) await priceTypeStore.getPriceItems();
  // Without its prices a style would be saved as if it cost nothing.
  if (!priceTypeStore.priceItems) throw new Error(t('listFailed'));
  const { spec1, spec2, isClothesIndustry, discountsByGoods, salesWarningDays } = commonStore;
  const specs = specsTitle();
  // Its row comes once it is known to be open: nobody waits for that service to enter goods.
  loadInBackground(() => AppMarketConfig.syncGetOsmState());
  // The code of the price type makes the key: code 2 becomes stdprice2, the name by which the
  // style's form knows that price.
  const salePrices = priceTypeStore.availablePriceList.map(({ codeValue, codeName }) =>
    price(`stdprice${codeValue}`, codeName, always),
  );
  // Clothes have separate rows for colour and size, other trades the single row colorIds. With
  // salesWarningDays at 0 the row saleCycle starts hidden; at 7 it is shown and can't be hidden.
  const rows: GoodsItemConfigModel[] = [
    item('detailImage', 'pictures', t('goodsPicture')),
    item('docId', 'pictures', t('goodsPicture')),
    item('video', 'choice', t('goodsVideo'), rare),
    gap('name'),
    item('name', 'input', t('name'), {
      ...always,
      isRequire: true,
      characterLengthLimit: commonStore.defaultNameLengthMax,
    }),
    item('code', 'input', t('styleCode'), {
      hintMessage: t('codeComesByItself'),
      characterLengthLimit: 30,
    }),
    item('classId', 'choice', t('class')),
    item('orgSuppId', 'choice', t('provider')),
    item('brandId', 'choice', t('brand')),
    gap('prices'),
    price('purPrice', t('purchasePrice')),
    ...salePrices,
    price('tagPrice', t('tagPrice'), { hintMessage: t('tagPriceTip') }),
    price('smallPrice', t('mallPrice'), { ...always, editEnable: false }),
    ...(isClothesIndustry
      ? [
          item('priceBySku', 'switch', t('priceBySku', { specs })),
          item('prices', 'choice', t('pricesOfSkus', { specs }), always),
        ]
      : []),
    gap('specs'),
    ...(isClothesIndustry
      ? [
          item('enableColorSize', 'switch', t('enableColorSize', { specs }), always),
          item('colorId', 'specs', spec1.name, always),
          item('sizeId', 'specs', spec2.name, always),
        ]
      : [item('colorIds', 'specs', t('spec'))]),
    item('bacodeGroup', 'barcode', t('barcode'), { characterLengthLimit: 30 }),
    item('gbCode', 'barcode', t('gbCode'), { ...rare, characterLengthLimit: 30 }),
    item('storageGroup', 'stock', t('inventory'), { type: 'num', enableFloat: true }),
    item('invAllocation', 'choice', t('allocateStock'), always),
    item('directInv', 'switch', t('directInv'), { hintMessage: t('directInvTip') }),
    item('invWarnMin|invWarnMax', 'warning', t('invWarning'), {
      type: 'num',
      numberMinLimit: 0,
      numberMaxLimit: 999_999,
    }),
    gap('properties'),
    item('season', 'choice', t('season')),
    item('unit', 'choice', t('unit')),
    ...rareChoices([
      ['styleId', 'goodsStyle'],
      ['gradeId', 'grade'],
      ['safetyCatId', 'safetyCategory'],
      ['inspecterId', 'inspector'],
      ['originId', 'placeOfOrigin'],
      ['execStdId', 'execStandard'],
      ['inmaterial', 'outerFabric'],
      ['ingredients', 'fabricContent'],
      ['liningId', 'material'],
    ]),
    item('marketDate', 'date', t('marketDate')),
    item('arrivalTime', 'date', t('arrivalTime')),
    item('saleCycle', 'input', t('saleDays'), {
      ...(salesWarningDays > 0 ? always : rare),
      type: 'num',
      numberMinLimit: 0,
      numberMaxLimit: MOST_SALE_DAYS,
      unit: t('dayUnit'),
    }),
    item('saleEndDate', 'date', t('saleEndDate')),
    item('discount', 'input', t('discount'), {
      ...(discountsByGoods ? always : rare),
      type: 'num',
      enableFloat: true,
      numberMinLimit: 0,
      numberMaxLimit: 100,
      unit: '%',
    }),
    item('special', 'switch', t('specialPrice')),
    gap('sharing'),
    item('isPublic', 'switch', t('shareGoods')),
    item('spuGroups', 'group', t('goodsGroup'), always),
    item('flag', 'switch', t('isInUse')),
    gap('remark'),
    item('rem', 'remark', t('remark')),
  ];
  // A Map keeps the order of insertion, so the array's order is that of the rows. Keys have to
  // differ: a second row with the same key would replace the first in its place.
  return new Map(rows.map((row) => [row.key, row]));
}
