import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { operation } from '../net/operation';

export const JumpPages = {
  OPEN_MALL_ONLINE_PAY: 'enter',
  WALLET: 'walletHome',
  COLLECTION_CODE: 'collectionSubCode',
} as const;

type JumpPage = (typeof JumpPages)[keyof typeof JumpPages];

const loadAddress = operation<{ val?: string } | undefined>('vx-mdm-merchant-getMerchantH5Url');

interface Navigation {
  navigate(name: string, params?: object): void;
}

const PAGE_KEYS: Record<JumpPage, string[]> = {
  enter: ['token', 'bizLine', 'appId', 'bizId', 'callbackUrl'],
  walletHome: ['token', 'bizLine', 'storeId', 'merchantId', 'viceScanParam', 'permission'],
  collectionSubCode: ['token', 'bizLine', 'storeId', 'merchantId', 'viceScanParam'],
};

const encoded = (value: unknown) => encodeURIComponent(JSON.stringify(value));

function written(key: string, value: unknown = '') {
  if (key === 'token') return encodeURIComponent(String(value));
  return key === 'viceScanParam' || key === 'permission' ? encoded(value) : value;
}

/** Opens the pages of the merchant service: the wallet, the collection codes, online payment. */
export class FinH5Svc {
  private static readonly instance = new FinH5Svc();

  static getInstance() {
    return FinH5Svc.instance;
  }

  private baseUrl = '';

  async loadBaseUrl() {
    const { data } = await loadAddress();
    this.baseUrl = data?.val ?? '';
  }

  /** For the whole merchant the address leaves out the store. */
  async jumpTo(
    page: JumpPage,
    navigation: Navigation | undefined,
    params: Record<string, unknown>,
    merchantWide = false,
  ) {
    if (!this.baseUrl) await this.loadBaseUrl();
    const query = PAGE_KEYS[page]
      .filter((key) => key !== 'storeId' || !merchantWide)
      .map((key) => `${key}=${written(key, params[key])}`);
    const { unitId } = stores.commonStore;
    navigation?.navigate('WebScreen', {
      url: `${this.baseUrl}/#/${page}?${query.join('&')}&qkExtParams=${encoded({ unitId })}`,
      title: merchantWide ? t('wallet') : t('openOnlinePay'),
      key: 'certification',
      type: 'mallCertification',
    });
  }
}
