import type { ListParams } from '../../components/list/ListBaseStore';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';

const { goods } = Features;

export interface BatchOption {
  key: string;
  title: TextKey;
  /** What the list always asks for. */
  conditions: ListParams;
  /** Filters that would contradict them. */
  without: string[];
  /** The server's task after which the list is another one. */
  jobType?: string;
  /** From how many goods on everything that was found is too much. */
  mostStyles: number;
  /** What is said when there are no goods. */
  nothingThere: TextKey;
  /** Its ticks stay while another page is looked at. */
  keepsSelection?: boolean;
  /** The page with what it has done, if there is one. */
  records: string;
  isOffered: () => boolean;
}

const MOST = 4999;
const has = (right: string) => () => PermissionSvc.hasPermission(right);

const mayShare = () =>
  stores.commonStore.shops.length > 1 && PermissionSvc.hasPermission(goods.batchOperate);

/** What can be done to many goods at once, in the order of the pages. */
export const BATCH_OPTIONS = [
  {
    key: 'batchEnable',
    title: 'batchEnable',
    jobType: 'batchEnableSpu',
    conditions: { flag: '0' },
    without: ['flag'],
    mostStyles: MOST,
    nothingThere: 'noGoodsCanOperator',
    records: 'GoodsBatchEnableAndDisableRecordScreen',
    isOffered: has(goods.batchEnable),
  },
  {
    key: 'batchDisable',
    title: 'batchDisable',
    jobType: 'batchDisableSpu',
    conditions: { flag: '1' },
    without: ['flag'],
    keepsSelection: true,
    mostStyles: MOST,
    nothingThere: 'noGoodsCanOperator',
    records: 'GoodsBatchEnableAndDisableRecordScreen',
    isOffered: has(goods.batchEnable),
  },
  {
    key: 'batchOperate',
    title: 'batchGoodsProps',
    jobType: 'batchUpdateSpuProp',
    conditions: { flag: '1' },
    without: [],
    mostStyles: MOST,
    nothingThere: 'noGoodsCanOperator',
    records: 'BatchOperateRecordsScreen',
    isOffered: has(goods.batchOperate),
  },
  {
    key: 'batchAdjustPrice',
    title: 'batchAdjustPrice',
    jobType: 'batchAdjustSpuPrice',
    conditions: { flag: '1', ignoreChainSpu: 1 },
    without: ['flag'],
    mostStyles: MOST,
    nothingThere: 'noAdjustPriGoods',
    records: 'GoodBatchPriceAdjustRecordsScreen',
    isOffered: has(goods.batchAdjustPrice),
  },
  {
    key: 'batchSyncToShop',
    title: 'batchSyncToShop',
    keepsSelection: true,
    conditions: { flag: '1' },
    without: ['flag'],
    mostStyles: MOST,
    nothingThere: 'noSyncToShopGoods',
    records: 'GoodsBatchSyncToShopsRecordScreen',
    isOffered: mayShare,
  },
  {
    key: 'batchDel',
    title: 'batchDelete',
    jobType: 'batchDeleteSpu',
    conditions: { flag: '1' },
    without: [],
    mostStyles: MOST + 1,
    nothingThere: 'currentNoCanDelGoods',
    records: 'GoodsBatchDelRecordScreen',
    isOffered: has(goods.batchDel),
  },
  {
    key: 'batchSync',
    title: 'syncMall',
    jobType: 'mallSpuSync',
    conditions: { isMallSpu: '0', flag: '1' },
    without: ['flag'],
    mostStyles: MOST,
    nothingThere: 'noGoodsCanOperator',
    records: '',
    isOffered: () =>
      stores.commonStore.mall.isOpen && PermissionSvc.hasPermission(goods.batchOperate),
  },
] as const satisfies BatchOption[];

/** Whoever lists stopped goods alone means none of those in use. */
export const isMeant = ({ conditions, without }: BatchOption, { flag }: ListParams = {}) =>
  flag !== '0' || conditions.flag === '0' || !without.includes('flag');

export type BatchOptionKey = (typeof BATCH_OPTIONS)[number]['key'];

/** The server's tasks that change goods. */
export const BATCH_JOBS = BATCH_OPTIONS.flatMap((option) =>
  'jobType' in option ? option.jobType : [],
);
