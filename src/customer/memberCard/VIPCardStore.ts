import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { nameLimit } from '../../core/texts/nameLimit';
import { sdnSvc } from '../../net/sdnSvc';
import { hasSeveralCards } from '../card/hasSeveralCards';
import { type CardTemplate, memberCardApi, type WechatApp } from '../card/memberCardApi';
import { VipCardApi } from '../card/VipCardApi';
import { CardModel, DefaultCardModel } from './CardModel';
import { NEVER_APPLIED, reviewTips } from './cardRules';

const UNDER_REVIEW = 1;
const PASSED = 2;

/** With what the page calls them. */
const PARAMS = {
  rofa_vip_card_hide_bill_pics: 'showBillPics',
  rofa_vip_send_recharge_msg: 'sendRechargeMsg',
  rofa_vip_send_sales_bill_msg: 'sendSalesBillMsg',
} as const;

type CardParams = Record<keyof typeof PARAMS, string>;

async function readParams(): Promise<CardParams> {
  const ownerId = stores.commonStore.shopId;
  const codes = Object.keys(PARAMS).join();
  const { data } = await ParameterSvc.ofShop({ codes, ownerId });
  const values = (data ?? {}) as Partial<CardParams>;
  return {
    rofa_vip_card_hide_bill_pics: values.rofa_vip_card_hide_bill_pics === '0' ? '0' : '1',
    rofa_vip_send_recharge_msg: values.rofa_vip_send_recharge_msg === '1' ? '1' : '0',
    rofa_vip_send_sales_bill_msg: values.rofa_vip_send_sales_bill_msg === '1' ? '1' : '0',
  };
}

const FIELDS = {
  shopName: 'vipCardNameLabel',
  logoDocId: 'vipCardAvatar',
  modelDocId: 'selectVipCardTemplate',
  setting: 'wechatCardSet',
} as const;

type CardForm = DefaultCardModel['record'];

/** The shop's membership card: as it is, and as somebody edits it. */
export class VIPCardStore {
  defaultTemplate = new DefaultCardModel();
  cacheTemplate = new DefaultCardModel();
  readonly vipCardTemplates = observable.map<string, CardModel>({}, { deep: false });
  editStatus = false;
  shareId?: string = undefined;
  cardList: CardTemplate[] = [];
  enableMultiCard = false;
  vipCardHideBillPics = false;
  vipSendRechargeMsg = false;
  vipSendSalesBillMsg = false;
  /** Nothing can be saved over parameters that weren't read. */
  hasParams = false;
  appIdList: WechatApp[] = [];
  selectAppIDItem?: WechatApp = undefined;
  /** Shared as a mini program instead of a link. */
  redirectType?: number = undefined;

  private readonly loads = new NewestRequest();
  private readonly shared = new SharedRecord({
    what: 'member card',
    send: (form: CardForm, hashKey: string) =>
      memberCardApi.saveTemplate({ jsonParam: { ...form, hashKey } }),
    readAnew: async () => new DefaultCardModel((await this.fetchCard()).data).record,
    textOf: (field: string) =>
      field in FIELDS ? t(FIELDS[field as keyof typeof FIELDS] as TextKey) : undefined,
  });

  private readonly params = new SharedSetting<CardParams>({
    readAnew: readParams,
    send: (jsonParam) => memberCardApi.saveVipCardParams({ wrapper: true, jsonParam }),
    textOf: fieldTexts({}, PARAMS),
  });

  constructor() {
    makeAutoObservable<VIPCardStore, 'loads' | 'shared' | 'params'>(
      this,
      {
        defaultTemplate: observableRef,
        cacheTemplate: observableRef,
        cardList: observableRef,
        appIdList: observableRef,
        selectAppIDItem: observableRef,
        vipCardTemplates: false,
        loads: false,
        shared: false,
        params: false,
      },
      { autoBind: true },
    );
  }

  get isIndependentDeployment() {
    return Boolean(this.defaultTemplate.appId);
  }

  get enableCommitToWX() {
    const { wxAuditFlag } = this.defaultTemplate;
    return this.isIndependentDeployment && wxAuditFlag !== UNDER_REVIEW && wxAuditFlag !== PASSED;
  }

  get enableEdit() {
    const mayEdit = PermissionSvc.hasPermission(Features.appMarket.editVipCard);
    return mayEdit && this.defaultTemplate.wxAuditFlag !== UNDER_REVIEW;
  }

  get isEdit() {
    return this.enableEdit && this.editStatus;
  }

  get hasChanges() {
    const changed = (card: DefaultCardModel) =>
      JSON.stringify([card.record, card.localLogoFile, card.lModelDocId]);
    return this.isEdit && changed(this.defaultTemplate) !== changed(this.cacheTemplate);
  }

  get templateDataSource() {
    return [...this.vipCardTemplates.values()].filter((card) => card.isBuiltInTemplate);
  }

  get wxTips() {
    return reviewTips(this.defaultTemplate);
  }

  setEditStatus(isOn: boolean) {
    this.editStatus = isOn;
  }

  setTemplate(template: DefaultCardModel) {
    this.defaultTemplate = template;
  }

  /** Shows the card again as it was loaded. */
  leaveEditing() {
    this.editStatus = false;
    this.defaultTemplate = this.cacheTemplate.copy();
  }

  private fetchCard() {
    return memberCardApi.fetchDefaultCardTemplate({ cardId: stores.commonStore.shopCardId });
  }

  /** What somebody types before it is read stays. */
  loadDefaultTemplate() {
    return this.loads.apply(this.fetchCard(), ({ data }) => {
      if (!data?.id || this.hasChanges) return;
      const card = new DefaultCardModel({ subMchAuditFlag: NEVER_APPLIED, ...data });
      this.defaultTemplate = card;
      this.cacheTemplate = card.copy();
      this.shared.opened(card.record);
    });
  }

  /** After a save. */
  renew() {
    return loadInBackground(() => this.loadDefaultTemplate());
  }

  async loadTemplate(cardId?: number) {
    const jsonParam = { incDefault: 1, cardId };
    const { data } = await memberCardApi.fetchCardTemplate({ wrapper: true, jsonParam });
    runInAction(() => {
      for (const row of data?.rows ?? []) {
        this.vipCardTemplates.set(String(row.id), new CardModel(row));
      }
    });
  }

  /** All that the card's page shows. A shop without a card begins with its own name and logo. */
  async loadTemplateData() {
    await this.loadDefaultTemplate();
    const { id } = this.defaultTemplate;
    await this.loadTemplate(id);
    if (id) return;
    const { commonStore, shopManageStore, userStore } = stores;
    const shop = await shopManageStore
      ?.loadCurrentShopInfo(commonStore.shopId)
      .catch(() => undefined);
    runInAction(() => {
      if (this.hasChanges) return;
      const [first] = this.templateDataSource;
      const name = shop?.name || userStore.user?.shopName || '';
      const card = new DefaultCardModel({
        modelDocId: first?.docId,
        subMchAuditFlag: NEVER_APPLIED,
        shopName: name.slice(0, nameLimit(name, 12)),
        logoDocId: shop?.logoDocId || shop?.logoFileId || undefined,
        vxDocCaptions: { modelDocId: first?.vxDocCaptions?.docId },
      });
      this.editStatus = true;
      this.defaultTemplate = card;
      this.cacheTemplate = card.copy();
      this.shared.opened();
    });
  }

  /** Makes the card, or changes it; what others changed of it stays. */
  async saveTemplate(template: DefaultCardModel) {
    const { data } = await this.shared.save(template.record);
    // Whatever fails after this, the card is there.
    runInAction(() => {
      template.change({ id: template.id ?? data.val });
      this.cacheTemplate = template.copy();
    });
  }

  async changeCard(cardId: number) {
    await memberCardApi.changeCard({ cardId });
    runInAction(() => {
      stores.commonStore.shopCardId = cardId;
    });
    EventBus.emit(EventTypes.CHANGE_VIP_CARD);
  }

  containDefaultTemplate() {
    return Boolean(this.defaultTemplate.id);
  }

  /** Brings also along whether the unit can have several. */
  async loadCardList() {
    const [{ data }] = await Promise.all([
      memberCardApi.loadCardList({ wrapper: true, pageSize: 0 }),
      this.getMultiParam(),
    ]);
    runInAction(() => {
      this.cardList = data?.rows ?? [];
    });
    return this.cardList;
  }

  async getMultiParam() {
    const isMulti = await hasSeveralCards();
    runInAction(() => {
      this.enableMultiCard = isMulti;
    });
  }

  async getCusVipCardParams() {
    const params = await readParams();
    runInAction(() => {
      this.vipCardHideBillPics = params.rofa_vip_card_hide_bill_pics === '0';
      this.vipSendRechargeMsg = params.rofa_vip_send_recharge_msg === '1';
      this.vipSendSalesBillMsg = params.rofa_vip_send_sales_bill_msg === '1';
      this.hasParams = true;
      this.params.opened(params);
    });
  }

  setParam(
    name: 'vipCardHideBillPics' | 'vipSendRechargeMsg' | 'vipSendSalesBillMsg',
    isOn: boolean,
  ) {
    this[name] = isOn;
  }

  saveVipCardParams() {
    if (!this.hasParams) throw new Error(t('listFailed'));
    return this.params.save(this.paramForm);
  }

  private get paramForm(): CardParams {
    return {
      rofa_vip_card_hide_bill_pics: this.vipCardHideBillPics ? '0' : '1',
      rofa_vip_send_recharge_msg: this.vipSendRechargeMsg ? '1' : '0',
      rofa_vip_send_sales_bill_msg: this.vipSendSalesBillMsg ? '1' : '0',
    };
  }

  async handleAppIdList() {
    const { data } = await memberCardApi.loadVipCardConnWxRelList();
    runInAction(() => {
      this.appIdList = data?.rows ?? [];
    });
  }

  handleAppId(index: number) {
    this.selectAppIDItem = this.appIdList[index];
  }

  commitCardToWX() {
    return memberCardApi.commitCardToWX({ cardId: stores.commonStore.shopCardId });
  }

  async fetchShareURL() {
    const { shopId, shopCardId: cardId } = stores.commonStore;
    return (await memberCardApi.fetchVIPCardShareURL({ shopId, cardId })).data?.val ?? '';
  }

  async fetchWxShareId() {
    const { unitId, shopId } = stores.commonStore;
    const line = sdnSvc.getCurrentUseLineByCode('confc') ?? '';
    const sn = stores.userStore.user?.uniCode;
    const jsonString = { unitId, shopId, sn, receCard: 0 };
    const { data } = await VipCardApi.getShareId(line, { jsonString });
    runInAction(() => {
      this.shareId = data.id;
    });
    return data.id;
  }

  async getVipCardRedirectType() {
    const { data } = await memberCardApi.getShareType();
    runInAction(() => {
      this.redirectType = data?.val;
    });
  }
}
