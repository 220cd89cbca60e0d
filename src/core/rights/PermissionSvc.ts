import { Toast } from '../../components/popup/Toast';
import type { KZError } from '../../net/KZError';
import { stores } from '../stores';
import { t } from '../texts/i18n';
import { Features, type FunctionNode } from './Features';
import { Generals } from './Generals';
import { RightsSvc } from './RightsSvc';
import { shownPriceType } from './shownPriceType';

const PURPOSE_SECONDS = 3;

/** Filters and columns that not everybody may see; all others are open. */
const FILTER_RIGHTS: Record<string, () => boolean> = {
  suppId: () => stores.commonStore.hasGeneralPermission(Generals.provider),
  compId: () => stores.commonStore.hasGeneralPermission(Generals.provider),
  provider: () => stores.commonStore.hasGeneralPermission(Generals.provider),
  brandId: () => stores.commonStore.hasGeneralPermission(Generals.brand),
  shopId: () => stores.commonStore.hasPermission(Features.diary.multiShop),
  // Goods between two prices would tell those that lists show.
  salePrice: () => stores.commonStore.hasPermission(Features.goods[`stdprice${shownPriceType()}`]),
};

const showPurpose = (purpose?: string) => {
  if (purpose) Toast.show(purpose, PURPOSE_SECONDS);
};

function nameOf(feature: string, nodes: readonly FunctionNode[] = []): string | undefined {
  for (const { code, value, items } of nodes) {
    const name = code === feature ? value : nameOf(feature, items);
    if (name) return name;
  }
  return undefined;
}

/** Whoever may not do it hears which right it takes, and so which colleague can. */
async function tellWhoMay(feature: string) {
  const answer = await RightsSvc.catalogue().catch(() => undefined);
  const right = nameOf(feature, answer?.data.options);
  Toast.show(right ? t('askWhoMay', { right }) : t('noPermissionForThis'), PURPOSE_SECONDS);
}

/** What the user may do and see. */
export const PermissionSvc = {
  Features,
  Generals,

  get DEFAULT_NO_PERMISSION_MESSAGE() {
    return t('noPermissionForThis');
  },

  hasPermission: (feature: string) => stores.commonStore.hasPermission(feature),

  hasGeneralPermission: (general: string) => stores.commonStore.hasGeneralPermission(general),

  hasPermissionAndShowMessage(feature: string, message?: string) {
    const isAllowed = PermissionSvc.hasPermission(feature);
    if (!isAllowed && message) Toast.show(message);
    else if (!isAllowed) tellWhoMay(feature);
    return isAllowed;
  },

  filterHandler: (key: string) => FILTER_RIGHTS[key]?.() ?? true,

  /** Takes out of the very list what the user may not see. */
  updateDataSourceGeneratePermission(items: { key: string }[]) {
    const allowed = items.filter(({ key }) => PermissionSvc.filterHandler(key));
    items.splice(0, items.length, ...allowed);
  },

  /** The headquarters of a chain may keep the creation of goods to itself. */
  async checkChainAllowCreateSpu(isCurrent = () => true): Promise<boolean> {
    const { tenantParams, isChainShop } = stores.commonStore;
    if (tenantParams.enable_chain !== '1' || !isChainShop) return true;
    let refusal = t('chainForbidsNewGoods');
    try {
      const { data } = await RightsSvc.mayCreateStyles();
      if (data?.val) return isCurrent();
    } catch (error) {
      refusal = (error as KZError).message;
    }
    if (isCurrent()) Toast.show(refusal);
    return false;
  },

  // Called right before the device asks, which says only what it wants, not why.
  checkCameraPermission: showPurpose,
  checkStoragePermission: showPurpose,
};
