import { makeAutoObservable, runInAction, toJS } from 'mobx';
import { AppStorage } from '../../core/AppStorage';
import { captureSession } from '../../core/loading/captureSession';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { findRegionCodes } from './findRegionCodes';
import {
  applicationOf,
  credentialItems,
  emptyApplication,
  type PayApplication,
} from './PayApplication';
import { type ApplyRecord, payApplyApi } from './payApplyApi';

declare module '../../core/stores' {
  interface Stores {
    onlinePayApplyStore: OnlinePayApplyStore;
  }
}

const ADDRESS_KEY = 'PayServerKey';
const PRODUCT_TYPE = '8';
const PRIVATE_ACCOUNT = 2;

export const ApplyState = { CHECKING: 0, REFUSED: -1, PASSED: 5 } as const;

/** The unit's application for online payment at the bank: what it holds, and what is being written. */
export class OnlinePayApplyStore {
  serverURL = '';
  /** As the bank told it last. */
  applyDetail?: ApplyRecord = undefined;
  /** What is being written. It outlives its screens, so that leaving them costs no typing. */
  application = emptyApplication();
  /** Something was written that the bank hasn't got. */
  isChanged = false;

  private readonly reads = new NewestRequest();
  private readonly saveKey = new SaveKey();
  /** Has reached the bank, which wasn't asked yet to look at it. */
  private sent?: { content: string; recordId: number } = undefined;

  constructor() {
    makeAutoObservable<OnlinePayApplyStore, 'reads' | 'saveKey' | 'sent'>(this, {
      reads: false,
      saveKey: false,
      sent: false,
    });
  }

  get applyState() {
    return this.applyDetail?.status;
  }

  get applyStateDesc() {
    if (stores.commonStore.onlinePay.isOpen) return t('lookOver');
    switch (this.applyState) {
      case ApplyState.CHECKING:
        return t('checking');
      case ApplyState.REFUSED:
        return t('checkFail');
      case ApplyState.PASSED:
        return t('lookOver');
      default:
        return t('openOnlinePay');
    }
  }

  /** What the bank holds, in the words of the form. */
  get held(): PayApplication {
    return this.applyDetail ? applicationOf(this.applyDetail) : emptyApplication();
  }

  get credentialsItems() {
    return credentialItems(this.application);
  }

  /** Begins with what the bank holds, unless something was written already. */
  startEditing() {
    if (!this.isChanged) this.application = this.held;
  }

  change(fields: Partial<PayApplication>) {
    Object.assign(this.application, fields);
    this.isChanged = true;
  }

  setPhoto(paramKey: string, docId: string) {
    this.application.photos[paramKey] = docId;
    this.isChanged = true;
  }

  /** Makes sure that the address of the pay service is known. */
  async asyncGetServerURL() {
    if (this.serverURL) return this.serverURL;
    const kept = await AppStorage.load<string>({ key: ADDRESS_KEY }).catch(() => '');
    if (!kept) return this.loadServerURL();
    this.applyServer(kept);
    // It may have moved since.
    this.loadServerURL().catch(() => undefined);
    return kept;
  }

  async loadServerURL() {
    try {
      const { data } = await ParameterSvc.ofSystem('vx_pay_url');
      const url = data?.vx_pay_url ?? '';
      this.applyServer(url);
      AppStorage.save({ key: ADDRESS_KEY, data: url }).catch(() => undefined);
      return url;
    } catch (error) {
      throw new Error(captioned(t('payServAddress'), (error as Error).message, ':'));
    }
  }

  async fetchOnlinePayApplyRecord() {
    await this.asyncGetServerURL();
    const jsonParam = { tenantId: stores.userStore.user?.uniCode ?? 0 };
    await this.reads.apply(payApplyApi.fetchOnlinePayApplyRecord({ jsonParam }), ({ data }) => {
      if (data) this.applyDetail = data;
    });
  }

  /** Asks the bank only where nothing is known yet. */
  async fetchApplyState() {
    if (!this.applyDetail) await this.fetchOnlinePayApplyRecord();
    return this.applyState;
  }

  /** Sends the application and has the bank look at it. A step that was done isn't done again. */
  async submit() {
    const isSameSession = captureSession();
    const form = await this.formToSend();
    const content = JSON.stringify(form);
    if (this.sent?.content !== content) {
      const { data } = await this.saveKey.save((hashKey, id) =>
        payApplyApi.submitApply({ jsonParam: { ...form, hashKey, id } }),
      );
      if (!isSameSession()) return;
      this.sent = { content, recordId: data.val };
    }
    await payApplyApi.applyForPay({ applyRecordId: this.sent.recordId });
    if (!isSameSession()) return;
    runInAction(() => {
      this.sent = undefined;
      this.isChanged = false;
    });
    loadInBackground(() => this.fetchOnlinePayApplyRecord());
  }

  /** The next unit sees nothing of this one's papers. */
  endSession() {
    this.reads.drop();
    this.saveKey.done();
    this.applyDetail = undefined;
    this.application = emptyApplication();
    this.isChanged = false;
    this.sent = undefined;
  }

  private applyServer(url: string) {
    this.serverURL = url;
    payApplyApi.setServerURL(url);
  }

  private async formToSend() {
    const form = toJS(this.application);
    const photos = credentialItems(form).flatMap(({ paramKeys }) =>
      paramKeys.map((key) => [key, form.photos[key]]),
    );
    if (photos.some(([, docId]) => !docId)) throw new Error(t('cardPhotoMissing'));
    const [provCode, cityCode, areaCode] = await findRegionCodes(form.areaStrings);
    const hasLicense = form.hasBusinessLicense === 1;
    return {
      tenantId: stores.userStore.user?.uniCode ?? '',
      productType: PRODUCT_TYPE,
      mchName: hasLicense ? form.businessLicenseName || form.owner : form.owner,
      mchTel: form.phone,
      contact: form.owner,
      commTel: form.phone,
      commEmail: '',
      licenceNo: hasLicense ? form.businessLicenseCode : form.IDCard,
      licenceNoValidity: (hasLicense && form.businessLicenseValidDate) || form.IDCardValidDate,
      identityNo: form.IDCard,
      identityNoValidity: form.IDCardValidDate,
      provCode,
      cityCode,
      areaCode,
      addr: form.addr,
      memo: '',
      settleAcctName: form.owner,
      settleAcct: form.bankCard,
      acctType: PRIVATE_ACCOUNT,
      acctIdNo: form.IDCard,
      acctPhone: form.phone,
      settleBankAllName: form.bankWebsite,
      settleBankCode: form.bankCode,
      isCiticAcct: form.isZhongXingBank,
      ...Object.fromEntries(photos),
    };
  }
}
