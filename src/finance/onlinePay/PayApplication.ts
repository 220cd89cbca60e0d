import type { TextKey } from '../../core/texts/i18n';
import type { ApplyRecord } from './payApplyApi';

/** What a shop tells the bank that collects for it. */
export interface PayApplication {
  /** 1 yes, 0 no, -1 not answered yet. */
  hasBusinessLicense: number;
  /** The licence is the tax licence as well. */
  hasThreeLicenseTotal: number;
  businessLicenseName: string;
  businessLicenseCode: string;
  /** The last days of validity, as YYYY-MM-DD, or that there is none. */
  businessLicenseValidDate: string;
  IDCardValidDate: string;
  owner: string;
  IDCard: string;
  phone: string;
  /** Province, city and district. */
  areaStrings: string[];
  addr: string;
  bank: string;
  bankCard: string;
  bankCode: string;
  bankWebsite: string;
  isZhongXingBank: boolean;
  /** Document ids by the fields that carry them. */
  photos: Record<string, string>;
}

export const emptyApplication = (): PayApplication => ({
  hasBusinessLicense: -1,
  hasThreeLicenseTotal: -1,
  businessLicenseName: '',
  businessLicenseCode: '',
  businessLicenseValidDate: '',
  IDCardValidDate: '',
  owner: '',
  IDCard: '',
  phone: '',
  areaStrings: [],
  addr: '',
  bank: '',
  bankCard: '',
  bankCode: '',
  bankWebsite: '',
  isZhongXingBank: false,
  photos: {},
});

/** Who has no licence stands in its place with his own name and number. */
function hasLicense({ licenceNo, identityNo, mchName, contact }: ApplyRecord['subMerchant']) {
  return licenceNo !== identityNo || mchName !== contact;
}

export function applicationOf(record: ApplyRecord): PayApplication {
  const { subMerchant, settleAccount, merchantPhoto = {} } = record;
  const isLicensed = hasLicense(subMerchant);
  return {
    hasBusinessLicense: isLicensed ? 1 : 0,
    hasThreeLicenseTotal: merchantPhoto.taxLicense?.length ? 0 : 1,
    businessLicenseName: isLicensed ? subMerchant.mchName : '',
    businessLicenseCode: isLicensed ? subMerchant.licenceNo : '',
    businessLicenseValidDate: (isLicensed && subMerchant.licenceNoValidity) || '',
    IDCardValidDate: subMerchant.identityNoValidity ?? '',
    owner: subMerchant.contact,
    IDCard: subMerchant.identityNo,
    phone: subMerchant.commTel,
    areaStrings: [subMerchant.provName, subMerchant.cityName, subMerchant.areaName],
    addr: subMerchant.addr,
    bank: '',
    bankCard: settleAccount.settleAcct,
    bankCode: settleAccount.settleBankCode,
    bankWebsite: settleAccount.settleBankAllName,
    isZhongXingBank: settleAccount.isCiticAcct,
    photos: { ...merchantPhoto },
  };
}

export interface CredentialItem {
  title: TextKey;
  contents: TextKey;
  /** The fields that carry its photos, in order. */
  paramKeys: string[];
}

const IDENTITY: CredentialItem = {
  title: 'IDCard',
  contents: 'uploadIDCardFAB',
  paramKeys: ['identityFront', 'identityBack'],
};
const LICENSE: CredentialItem = {
  title: 'businessLicense',
  contents: 'businessLicensePhotoTip',
  paramKeys: ['licence'],
};
const TAX_LICENSE: CredentialItem = {
  title: 'taxLicense',
  contents: 'taxLicensePhotoTip',
  paramKeys: ['taxLicense'],
};
const OTHERS: CredentialItem[] = [
  { title: 'shopFrontPhoto', contents: 'shopFrontPhotoTip', paramKeys: ['shopFront'] },
  { title: 'shopInsidePhoto', contents: 'shopInsidePhotoTip', paramKeys: ['shopInside'] },
  { title: 'bankCard', contents: 'settlementBankCardPhoto', paramKeys: ['bankCard'] },
];

/** The photos that an application needs, in the order in which they are shown. */
export function credentialItems(application: PayApplication): CredentialItem[] {
  const { hasBusinessLicense, hasThreeLicenseTotal } = application;
  const licenses = hasThreeLicenseTotal === 0 ? [LICENSE, TAX_LICENSE] : [LICENSE];
  return [IDENTITY, ...(hasBusinessLicense === 1 ? licenses : []), ...OTHERS];
}

/** Whether everything but the photos is there. The name on the licence may be missing. */
export function isComplete(application: PayApplication) {
  const { areaStrings, bankCard, bankWebsite, owner, IDCard, phone, addr } = application;
  const { businessLicenseCode, businessLicenseValidDate, IDCardValidDate } = application;
  const needed = [owner, IDCard, phone, areaStrings.join(''), addr, bankCard, bankWebsite];
  const ofLicense = [businessLicenseCode, businessLicenseValidDate];
  const hasLicenseFields = application.hasBusinessLicense !== 1 || ofLicense.every(Boolean);
  return needed.every(Boolean) && Boolean(IDCardValidDate) && hasLicenseFields;
}
