import { runInAction } from 'mobx';
import { DeviceEventEmitter } from 'react-native';
import { stopping } from '../../bill/refund/withConsent';
import { AppAlert } from '../../components/popup/AppAlert';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { type TextKey, t } from '../../core/texts/i18n';
import { DbSyncCore } from '../../db/DbSyncCore';
import { ProviderQuery } from '../../db/ProviderQuery';
import type { PriceRates } from '../../goods/prices/PriceRates';
import { ratesText } from '../../goods/prices/ratesText';
import { saveErrorResult, trackingId } from '../../settings/goods/barcodeTracking';
import { balanceInWords } from '../balanceFigure';
import { CustomerApiSvc, type Party } from '../CustomerApiSvc';
import { CustomerItem } from '../CustomerItem';
import { PartyChangeEvents } from '../PartyChangeEvents';
import { PartyPageMode } from '../PartyPageMode';
import { TargetType } from '../TargetType';
import { ConfigItem } from './ConfigItem';
import { codeSubmission } from './codeSubmission';
import { formatBalance, formatPhone } from './formatters';
import {
  type PartyForm,
  PartyPageConfig,
  type SaveName,
  type UniqueCheck,
} from './PartyPageConfig';
import { trackSupplierCode } from './trackSupplierCode';

const TITLES: Record<PartyPageMode, TextKey> = {
  [PartyPageMode.detail]: 'supplierDetail',
  [PartyPageMode.edit]: 'editSupplier',
  [PartyPageMode.add]: 'addSupplier',
};

function parsed(text?: string): PriceRates {
  try {
    return JSON.parse(text || '{}') ?? {};
  } catch {
    return {};
  }
}

type SupplierForm = PartyForm & Pick<Party, 'ver'> & { id?: number };

/** The page of a supplier. */
export class SupplierPageConfig extends PartyPageConfig {
  private readonly record = new SharedRecord<SupplierForm, number>({
    send: ({ id, ...form }, hashKey) => this.post(form, id, { hashKey }),
    readAnew: async () => this.savedForm(await this.readSupplier(this.model?.id)),
    textOf: (field) => {
      const title = this.getItemForKey(field)?.title;
      return title && t(title);
    },
  });

  constructor(subType: PartyPageMode, model?: Party) {
    super(subType, model);
    this.setModel(model);
  }

  override setModel(model?: Party) {
    super.setModel(model);
    if (model && this.isEditable) this.record.opened(this.savedForm(model));
  }

  /** What would be sent if nothing had been changed. */
  private savedForm(model: Party): SupplierForm {
    const rows = this.rowsFor(model).filter(({ isClosed }) => !isClosed);
    return { ...this.formOf(rows), id: model.id, ver: model.ver };
  }

  get title() {
    return TITLES[this.subType];
  }

  /** Whether goods take their prices from the supplier's. */
  get calcBySupp() {
    return stores.commonStore.systemParam.init_price_from_supp_purprice === '1';
  }

  /** A record of an older server has none, and then none is sent. */
  get codeLoaded() {
    return this.isNew || this.model?.code !== undefined;
  }

  protected rowsFor(model?: Party): ConfigItem[] {
    const seesName = !model || PermissionSvc.hasGeneralPermission(Generals.provider);
    const seesMoney = PermissionSvc.hasGeneralPermission(Generals.providerBalance);
    const isClosed = !this.isEditable;
    const rates = parsed(model?.calcPriceConfig);
    const unique = (checkType: 1 | 2) => ({ checkType, isRepeat: false, msg: '' });
    return [
      new ConfigItem({
        key: 'name',
        title: 'name',
        isRequired: true,
        maxLength: 50,
        placeholder: 'inputName',
        value: seesName ? model?.name : HIDDEN,
        unique: unique(1),
        isClosed: isClosed || !seesName,
      }),
      new ConfigItem({
        key: 'code',
        title: 'supplierCode',
        ...(this.codeLoaded
          ? { maxLength: 50, placeholder: 'notSet', value: model?.code ?? '', isClosed }
          : { kind: 'choice', placeholder: 'supplierCodeUnread' }),
      }),
      new ConfigItem({
        key: 'telephone',
        title: 'phone',
        format: formatPhone,
        type: 'phone',
        maxLength: 50,
        value: model?.telephone ?? '',
        placeholder: 'pleaseEnterPhoneNumber',
        unique: unique(2),
        isClosed,
      }),
      new ConfigItem({
        key: 'addrId',
        title: 'address',
        maxLength: 200,
        isClosed,
        value: model?.vxCaption?.addrId ?? '',
        placeholder: 'pleaseInputAddress',
      }),
      ...(this.calcBySupp && this.isEditable
        ? [
            new ConfigItem({
              key: 'calcPriceConfig',
              title: 'priceCalScale',
              kind: 'choice',
              value: ratesText(rates),
              paramValue: rates,
            }),
          ]
        : []),
      ...(model
        ? [
            new ConfigItem({
              key: 'ownBalance',
              title: 'balance',
              isClosed: true,
              value: balanceInWords(model.balance, TargetType.supplier),
            }),
          ]
        : []),
      ...this.correctableOpening(model),
      ...(!model && seesMoney
        ? [
            new ConfigItem({
              key: 'balance',
              title: 'startBalance',
              format: formatBalance,
              type: 'num',
              placeholder: 'pleaseInputStartBalance',
            }),
          ]
        : []),
      ...(model && this.isEditable
        ? [
            new ConfigItem({
              key: 'flag',
              title: 'isInUse',
              kind: 'switch',
              paramValue: model.flag,
            }),
          ]
        : []),
      new ConfigItem({
        key: 'remark',
        title: 'remark',
        kind: 'remark',
        value: model?.remark ?? '',
        isClosed,
      }),
    ];
  }

  async switchUse(item: ConfigItem, isOn: boolean) {
    const { paramValue, isTouched } = item;
    const change = isOn ? CustomerApiSvc.enableSupplier : stopping(CustomerApiSvc.disableSupplier);
    item.setSwitch(isOn);
    try {
      await change({ id: this.model?.id });
      item.isTouched = isTouched;
      await this.updateModel().catch(() => undefined);
    } catch (error) {
      runInAction(() => Object.assign(item, { paramValue, isTouched }));
      throw error;
    }
  }

  protected async syncCustToCurrShop(suppId: number) {
    await CustomerApiSvc.syncSuppToCurrShop({ suppId, shopId: stores.commonStore.shopId });
    await DbSyncCore.syncDataWithType('sc_org_supp', true);
    const supplier = await ProviderQuery.getProviderWithID(suppId);
    if (!supplier) throw new Error(t('supplierNotFound'));
    loadInBackground(() => this.updateModel(suppId));
    return CustomerItem.ofProvider(supplier);
  }

  /** Asks again for a code that the record came without. */
  async readCode() {
    const supplier = await this.readSupplier(this.model?.id);
    const isRead = supplier.code !== undefined;
    trackSupplierCode('资料读取', isRead ? '成功' : '失败');
    if (!isRead) throw new Error(t('supplierNotRead'));
    this.setModel(supplier);
  }

  async updateModel(id = this.model?.id) {
    const { unitId } = stores.commonStore;
    DbSyncCore.syncDataWithType('sc_org_supp', true).catch(() => undefined);
    const supplier = await this.readSupplier(id);
    if (unitId !== stores.commonStore.unitId) return;
    DeviceEventEmitter.emit(PartyChangeEvents.supplierDidChanged, supplier);
    if (!this.isNew) this.setModel(supplier);
  }

  protected override onNotRead(id: number) {
    AppAlert.alert(t('supplierSavedButNotRead'), t('readingSavesNothing'), [
      { text: t('later') },
      { text: t('readAgain'), onPress: () => this.readSaved(id) },
    ]);
  }

  private async readSupplier(id?: number) {
    const page = { wrapper: true, pageSize: 1, pageNo: 1, includeBalance: true };
    const { data } = await CustomerApiSvc.fetchSupplierList({ ...page, jsonParam: { id } });
    const [supplier] = data.rows ?? [];
    if (!supplier) throw new Error(t('supplierNotRead'));
    return supplier;
  }

  protected checkUnique(params: UniqueCheck) {
    return CustomerApiSvc.suppUniquenessCheck(params);
  }

  protected send(form: PartyForm, id: number | undefined, save: SaveName) {
    const { model } = this;
    if (!model || id !== model.id) return this.post(form, id, save);
    return this.record.save({ ...form, id, ver: model.ver });
  }

  private async post(form: PartyForm, id: number | undefined, save: SaveName) {
    const { addrId, calcPriceConfig, code, ...org } = form;
    const original = this.model?.code ?? '';
    const submitted = codeSubmission({ loaded: this.codeLoaded, original, value: code });
    const address = String(addrId ?? '').trim();
    const attempt = { attemptId: trackingId(), submittedHasCode: submitted.value ? '1' : '0' };
    if (submitted.included) {
      trackSupplierCode('保存提交', this.isNew ? '新增' : '修改', attempt);
    }
    const saving = CustomerApiSvc.saveSupplier({
      jsonParam: {
        org: {
          // Its row isn't there for who may not see it, and a server may replace the record.
          ...(this.model?.name && { name: this.model.name }),
          ...org,
          ...(id && { id }),
          ...(submitted.included && { code: submitted.value }),
          ...(!address && { addrId: '' }),
          parentId: '0',
          organType: '1',
          capability: this.model?.capability ?? 2,
        },
        2: {
          typeId: '0',
          shopId: stores.commonStore.shopId,
          ...(calcPriceConfig && { calcPriceConfig }),
        },
        ...(address && { address: { detailAddr: address } }),
        ...save,
      },
    });
    try {
      return (await saving).data.val;
    } catch (error) {
      const { result, ...reason } = saveErrorResult(error as Error);
      if (submitted.included) trackSupplierCode('保存结果', result, { ...attempt, ...reason });
      throw error;
    }
  }

  protected itemOf(id: number, { name, telephone }: PartyForm) {
    return new CustomerItem({ id, name: name ?? this.model?.name, mobile: telephone ?? '' });
  }
}
