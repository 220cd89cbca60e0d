import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import { UploadSvc } from '../../net/UploadSvc';
import { type MerchantCategory, type MerchantRecord, memberCardApi } from '../card/memberCardApi';

/** The papers of an application, and where a new picture of each waits to go to the server. */
export const PAPERS = [
  ['lOperatorDocId', 'operatorDocId', 'operatorPicture'],
  ['lAgreementDocId', 'agreementDocId', 'agreementPicture'],
  ['lProtocolDocId', 'protocolDocId', 'protocolPicture'],
] as const;

type LocalPaper = (typeof PAPERS)[number][0];

/** Its small print has to be read. */
export const PROTOCOL: LocalPaper = 'lProtocolDocId';

type Application = MerchantRecord & Partial<Record<LocalPaper, string>>;

const FAILED = -1;
const PASSED = 1;
const UNDER_REVIEW = [0, 3];

/** The shop's application to WeChat as a merchant. */
export class MerchantsCertificationStore {
  record: Application = {};
  isLoaded = false;
  /** Something was chosen that isn't submitted. */
  isTouched = false;
  readonly vxCategory = observable.map<number, MerchantCategory>({}, { deep: false });
  private readonly saveKey: SaveKey;

  constructor(readonly cardId: number) {
    this.saveKey = new SaveKey(`merchant of card ${cardId}`);
    makeAutoObservable<MerchantsCertificationStore, 'saveKey'>(this, {
      record: observableRef,
      vxCategory: false,
      cardId: false,
      saveKey: false,
    });
  }

  async load() {
    const [application, categories] = await Promise.all([
      memberCardApi.merchant({ cardId: this.cardId }),
      memberCardApi.merchantCategories(),
    ]);
    runInAction(() => {
      this.record = application.data ?? {};
      this.isTouched = false;
      for (const category of categories.data?.rows ?? []) {
        this.vxCategory.set(category.primary_category_id, category);
      }
      this.isLoaded = true;
    });
  }

  private get auditFlag() {
    return this.record.auditFlag;
  }

  /** What is under review, or has passed, stays as it is. */
  get enableEdit() {
    const isOpen =
      this.auditFlag !== PASSED && !UNDER_REVIEW.includes(Number(this.auditFlag ?? -9));
    return isOpen && PermissionSvc.hasPermission(Features.appMarket.editWXAuth);
  }

  get isRefused() {
    return this.auditFlag === FAILED;
  }

  get confirmBtnTitle() {
    if (this.auditFlag === PASSED) return t('reviewPassed');
    return t(UNDER_REVIEW.includes(Number(this.auditFlag ?? -9)) ? 'underReview' : 'submit');
  }

  get top1Category() {
    return [...this.vxCategory.values()].map(({ category_name }) => category_name);
  }

  private get primary() {
    return this.vxCategory.get(Number(this.record.primaryCategoryId));
  }

  get top2Category() {
    return (this.primary?.secondary_category ?? []).map(({ category_name }) => category_name);
  }

  get categoryNames() {
    const { secondaryCategoryId } = this.record;
    const second = this.primary?.secondary_category?.find(
      (one) => one.secondary_category_id === Number(secondaryCategoryId),
    );
    return [this.primary?.category_name, second?.category_name];
  }

  private change(fields: Application) {
    this.record = { ...this.record, ...fields };
    this.isTouched = true;
  }

  /** The parts of another category are others. */
  choosePrimary(name: string) {
    const found = [...this.vxCategory.values()].find((one) => one.category_name === name);
    const primaryCategoryId = found?.primary_category_id;
    if (!primaryCategoryId || primaryCategoryId === Number(this.record.primaryCategoryId)) return;
    this.change({ primaryCategoryId, secondaryCategoryId: undefined });
  }

  chooseSecondary(name: string) {
    const found = this.primary?.secondary_category?.find((one) => one.category_name === name);
    if (found) this.change({ secondaryCategoryId: found.secondary_category_id });
  }

  setPicture(paper: LocalPaper, path: string) {
    this.change({ [paper]: path });
  }

  get isComplete() {
    const { record } = this;
    const hasPapers = PAPERS.every(([local, saved]) => record[local] || record[saved]);
    return Boolean(record.primaryCategoryId && record.secondaryCategoryId && hasPapers);
  }

  async saveMCRecord() {
    for (const [local, saved] of PAPERS) {
      const path = this.record[local];
      if (!path) continue;
      const docId = await UploadSvc.uploadFile(path, local === PROTOCOL);
      runInAction(() => this.change({ [saved]: docId }));
    }
    const { primaryCategoryId, secondaryCategoryId, ...others } = this.record;
    const papers = Object.fromEntries(PAPERS.map(([, saved]) => [saved, others[saved]]));
    const form = { cardId: this.cardId, primaryCategoryId, secondaryCategoryId, ...papers };
    await this.saveKey.save((hashKey) =>
      memberCardApi.saveMerchant({ jsonParam: { ...form, hashKey } }),
    );
    runInAction(() => {
      this.record = { ...this.record, auditFlag: UNDER_REVIEW[0] };
      this.isTouched = false;
    });
    await loadInBackground(() => this.load());
  }
}
