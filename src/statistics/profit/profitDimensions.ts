import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { times } from '../../core/DecimalMath';
import { type TextKey, t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { stores } from '../../core/stores';
import { figureText, HIDDEN_COST } from '../figureText';
import { StatisticsApi } from '../StatisticsApi';

/** By what profit is ranked. */
export type ProfitDimension =
  | 'goodsProfit'
  | 'shopProfit'
  | 'manufacturerProfit'
  | 'brandProfit'
  | 'saleTitleProfit'
  | 'staffProfit'
  | 'cusProfit';

export interface ProfitColumn {
  title: string;
  /** A field of the row; of goods those of picture, name, price and code. */
  key: string | string[];
}

interface Dimension {
  fetch: typeof StatisticsApi.fetchProfitBySku;
  /** What stands in the column that stays in sight. */
  subjects: [TextKey, string | string[]][];
  numField: string;
  map(row: Json): Json;
}

export const marginText = (fraction: Json) => `${figureText(times(fraction || 0, 100))}%`;

/** The list price of a goods row: that of the default price type, where there are several. */
export function getMatPrice(row: Json): number {
  if (!stores.commonStore.enableMultiplePrice) return row.stdprice1;
  const usual = stores.priceTypeStore.availablePriceList.find(({ isDefault }) => isDefault);
  return usual ? row[`stdprice${usual.codeValue}`] : 0;
}

const figures = (row: Json) => ({
  id: row.id,
  profit: row.profit,
  money: row.money,
  totalFavorMoney: row.totalFavorMoney,
  grossProfitMargin: marginText(row.grossProfitMargin),
});

/** Rows that are about something with a name, which stands under the field of its id. */
const named =
  (...fields: string[]) =>
  (row: Json): Json => ({
    ...figures(row),
    num: row.num,
    ...Object.fromEntries(fields.map((field) => [field, row.vxCaption?.[field]])),
  });

function mapGoods(row: Json): Json {
  const {
    fileId,
    dresName,
    dresCode,
    costMoney = HIDDEN_COST,
    salesNum,
    tenantSpuId,
    shopSpuFlag,
    servFlag,
  } = row;
  return {
    ...figures(row),
    ...{ dresName, dresCode, costMoney, salesNum, shopSpuFlag, servFlag },
    fileId: getUrlFromAllByHeight.docURL(fileId?.split(',')[0]),
    fileIs: getUrlFromAllByHeight.originDocURLs(fileId),
    price: getMatPrice(row),
    spuId: tenantSpuId,
  };
}

export const PROFIT_DIMENSIONS: Record<ProfitDimension, Dimension> = {
  goodsProfit: {
    fetch: StatisticsApi.fetchProfitBySku,
    subjects: [['goods', ['fileId', 'dresName', 'price', 'dresCode']]],
    numField: 'salesNum',
    map: mapGoods,
  },
  shopProfit: {
    fetch: StatisticsApi.fetchShopProfitData,
    subjects: [['shop', 'shopId']],
    numField: 'num',
    map: named('shopId'),
  },
  manufacturerProfit: {
    fetch: StatisticsApi.fetchProfitBySupp,
    subjects: [['provider', 'suppId']],
    numField: 'num',
    map: named('suppId'),
  },
  brandProfit: {
    fetch: StatisticsApi.fetchProfitByBrand,
    subjects: [['brand', 'brandId']],
    numField: 'num',
    map: named('brandId'),
  },
  saleTitleProfit: {
    fetch: StatisticsApi.fetchProfitByBill,
    subjects: [
      ['billNo', 'billNo'],
      ['customer', 'compId'],
    ],
    numField: 'num',
    map: (row) => ({
      ...named('compId', 'shopId')(row),
      ...{ billNo: row.billNo, billId: row.billId, spuId: row.tenantSpuId },
    }),
  },
  staffProfit: {
    fetch: StatisticsApi.fetchProfitBySeller,
    subjects: [['staff', 'ownerId']],
    numField: 'num',
    map: (row) => ({
      ...named('ownerId')(row),
      shopName: row.vxCaption?.shopId || t('unknowShop'),
    }),
  },
  cusProfit: {
    fetch: StatisticsApi.fetchProfitByCust,
    subjects: [['customer', 'compId']],
    numField: 'num',
    map: named('compId'),
  },
};

/** The columns of a ranking: what is ranked, and its figures. */
export function profitColumns(dimension: ProfitDimension) {
  const { subjects, numField } = PROFIT_DIMENSIONS[dimension];
  const column = ([title, key]: [TextKey, string | string[]]): ProfitColumn => ({
    title: t(title),
    key,
  });
  return {
    left: subjects.map(column),
    right: [
      column(['sales_profit', 'profit']),
      column(['salesProfitRate', 'grossProfitMargin']),
      column(['salesPieces', numField]),
      column(['salesSum', 'money']),
      column(['discountSum', 'totalFavorMoney']),
      ...(dimension === 'goodsProfit' ? [column(['totalPurprice', 'costMoney'])] : []),
    ],
  };
}
