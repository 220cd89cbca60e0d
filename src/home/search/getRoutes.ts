import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { GlobalSearchType } from './GlobalSearchType';

const { hasPermission, hasGeneralPermission } = PermissionSvc;

/** The text key of each kind's name. */
export const kindTitles: Record<GlobalSearchType, TextKey> = {
  [GlobalSearchType.ALL]: 'all',
  [GlobalSearchType.GOODS]: 'goods',
  [GlobalSearchType.CUSTOMER]: 'customer',
  [GlobalSearchType.PROVIDER]: 'provider',
  [GlobalSearchType.FUNCTIONS]: 'features',
  [GlobalSearchType.SETTINGS]: 'setting',
};

/** Whether the user may find things of this kind. */
export const maySearch: Record<GlobalSearchType, () => boolean> = {
  [GlobalSearchType.ALL]: () => true,
  [GlobalSearchType.GOODS]: () => hasPermission(Features.goods.query),
  [GlobalSearchType.CUSTOMER]: () => hasPermission(Features.customer.query),
  [GlobalSearchType.PROVIDER]: () =>
    hasPermission(Features.provider.query) && hasGeneralPermission(Generals.provider),
  [GlobalSearchType.FUNCTIONS]: () => true,
  [GlobalSearchType.SETTINGS]: () => hasPermission(Features.funcSetting.setting),
};

const KINDS = Object.keys(kindTitles).map(Number) as GlobalSearchType[];

/** The pages of the search that the user may see. */
export const getRoutes = () =>
  KINDS.filter((kind) => maySearch[kind]()).map((kind) => ({
    key: String(kind),
    title: t(kindTitles[kind]),
  }));
