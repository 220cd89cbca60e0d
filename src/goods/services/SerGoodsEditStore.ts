import { makeAutoObservable, observable, runInAction } from 'mobx';
import { withConsent } from '../../bill/refund/withConsent';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type FieldText, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import type { GoodsDetail } from '../editor/GoodsDetail';
import type { RowValue } from '../editor/goodsProperties';
import { GoodsEditItemPermissionObj, sightOfPrice } from '../editor/goodsRights';
import { GoodsPictures } from '../editor/images/GoodsPictures';
import { GoodsApi } from '../GoodsApi';
import { FollowingPrices } from '../prices/FollowingPrices';

export interface ServiceProperty {
  showValue: string | boolean;
  serValue: RowValue;
}

/** A service as it is saved. */
interface ServiceForm {
  id?: number;
  tenantSpuId?: number;
  ver?: number;
  spuCommonDto: Record<string, RowValue>;
  spuExtraDto: Record<string, RowValue>;
  purprices?: { purPrice: RowValue }[];
}

export interface ServiceRow {
  title: string;
  key: string;
  editType: 'normal' | 'choose' | 'image' | 'textarea' | 'switch';
  hint?: string;
  characterLengthLimit?: number;
  isPrice?: boolean;
}

// Services have one colour and one size, those that stand for none.
const NO_COLOR = '1';
const NO_SIZE = '8';
const PRICE = 'stdprice';
/** Rows that other goods have under another name. */
const GOODS_ROWS: Record<string, string> = { purprice: 'purPrice', image: 'docId' };
const TABLES = ['dres_style', 'dres_style_detail'];

class ServicePrices extends FollowingPrices {
  constructor(private readonly store: SerGoodsEditStore) {
    super();
  }

  protected takeOver(key: string, price: number) {
    if (this.store.salePriceItems.some((row) => row.key === key)) this.store.put(key, price);
  }
}

/** A service in its editor. */
export class SerGoodsEditStore {
  readonly properties = observable.map<string, ServiceProperty>({}, { deep: false });
  readonly pictures = new GoodsPictures();
  readonly prices = new ServicePrices(this);
  orgData?: GoodsDetail = undefined;
  hasChanges = false;
  private readonly record = new SharedRecord<
    ServiceForm,
    Awaited<ReturnType<typeof GoodsApi.saveGoods>>
  >({
    what: 'service',
    send: (jsonParam, hashKey) => GoodsApi.saveGoods({ jsonParam, hashKey }),
    readAnew: async () => {
      const now = new SerGoodsEditStore(this.goodsId);
      await now.load();
      return now.formData();
    },
    textOf: (field, { spuCommonDto, spuExtraDto }) =>
      this.textOf(field, { ...spuExtraDto, ...spuCommonDto }),
  });

  constructor(
    readonly goodsId?: number,
    readonly isQuery = false,
  ) {
    makeAutoObservable<SerGoodsEditStore, 'record'>(this, {
      properties: false,
      pictures: false,
      prices: false,
      goodsId: false,
      isQuery: false,
      record: false,
      orgData: false,
    });
    if (!goodsId) this.properties.set('flag', { showValue: true, serValue: 1 });
  }

  get type() {
    return this.goodsId ? 'edit' : 'add';
  }

  get items(): { data: ServiceRow[] }[] {
    const isNew = this.type === 'add';
    // Who may not see a price isn't told it, and would save it as 0.
    const prices = stores.priceTypeStore.availablePriceList
      .map(
        ({ codeName, codeValue }): ServiceRow => ({
          title: codeName,
          key: `${PRICE}${codeValue}`,
          editType: 'normal',
          isPrice: true,
        }),
      )
      .filter(({ key }) => PermissionSvc.hasPermission(sightOfPrice[key]));
    const row = (given: ServiceRow) => [given];
    const image: ServiceRow = { title: '', key: 'image', editType: 'image' };
    // Who may add no picture has nothing to see where there is none.
    const showsImage = this.mayChange(image) || this.pictures.imageOrVideo.length > 0;
    return [
      {
        data: [
          {
            title: t('servName'),
            key: 'name',
            editType: 'normal',
            characterLengthLimit: longestName(20),
          },
          {
            title: t('servCode'),
            key: 'code',
            editType: 'normal',
            hint: t('autoInput'),
            characterLengthLimit: 200,
          },
          { title: t('servClass'), key: 'servClass', editType: 'choose' },
          ...(PermissionSvc.hasGeneralPermission(Generals.purprice)
            ? row({
                title: t('servPurprice'),
                key: 'purprice',
                editType: 'normal',
                isPrice: true,
              })
            : []),
          ...prices,
        ],
      },
      ...(this.isQuery || !showsImage ? [] : [{ data: [image] }]),
      { data: row({ title: '', key: 'rem', editType: 'textarea' }) },
      ...(isNew ? [] : [{ data: row({ title: t('isInUse'), key: 'flag', editType: 'switch' }) }]),
    ];
  }

  /** What is there is changed by the same rights as that of other goods. */
  mayChange({ key }: ServiceRow) {
    const right = GoodsEditItemPermissionObj[GOODS_ROWS[key] ?? key];
    return this.type === 'add' || !right || PermissionSvc.hasPermission(right);
  }

  get salePriceItems() {
    return this.items.flatMap(({ data }) => data).filter(({ key }) => key.startsWith(PRICE));
  }

  getPropertyFormValue(key: string) {
    return key ? this.properties.get(key)?.serValue : undefined;
  }

  put(key: string, serValue: RowValue, showValue: string | boolean = String(serValue ?? '')) {
    this.properties.set(key, { showValue, serValue });
  }

  set(key: string, serValue: RowValue, showValue?: string | boolean) {
    this.put(key, serValue, showValue);
    this.hasChanges = true;
    const name = GOODS_ROWS[key] ?? key;
    this.prices.noteTyped(name);
    this.prices.commonCalPrice(name, Number(serValue));
  }

  /** Prices that aren't known can't be shown, and would be saved as 0. */
  async load() {
    const { priceTypeStore, commonStore } = stores;
    if (!priceTypeStore.priceItems) await priceTypeStore.getPriceItems();
    if (!priceTypeStore.priceItems) throw new Error(t('listFailed'));
    if (!this.goodsId) return;
    const detail = await GoodsApi.fetchGoodsDetails(this.goodsId, commonStore.shopId);
    runInAction(() => this.show(detail));
    this.record.opened(this.formData());
  }

  private textOf(field: string, form: Record<string, RowValue>): FieldText | undefined {
    const row = this.items
      .flatMap(({ data }) => data)
      .find(({ key }) => key === field || (key === 'purprice' && field === 'purPrice'));
    if (field === 'docId') return t('goodsPicture');
    const name = field === 'rem' ? t('remark') : row?.title;
    return row?.editType === 'normal' && form[field] !== undefined
      ? { name: row.title, value: form[field] }
      : name;
  }

  private show(detail: GoodsDetail) {
    const { spuCommonDto, spuExtraDto, purprices } = detail;
    this.orgData = detail;
    this.pictures.load(spuExtraDto);
    this.put('name', spuCommonDto.name);
    this.put('code', spuCommonDto.code);
    this.put('rem', spuExtraDto.rem);
    if (spuCommonDto.servClass) {
      this.put('servClass', spuCommonDto.servClass, spuCommonDto.vxCaption?.servClass ?? '');
    }
    if (purprices?.length) this.put('purprice', purprices[0].purPrice);
    for (const { key } of this.salePriceItems) this.put(key, Number(spuCommonDto[key] ?? 0));
    const isOn = Boolean(spuCommonDto.flag);
    this.put('flag', Number(isOn), isOn);
  }

  async check() {
    if (!String(this.getPropertyFormValue('name') ?? '').trim())
      throw new Error(t('servNameCheck'));
  }

  formData(): ServiceForm {
    const { orgData, salePriceItems } = this;
    const value = (key: string, absent: string | number = 0) =>
      this.getPropertyFormValue(key) || absent;
    const isClothes = stores.commonStore.isClothesIndustry;
    const seesPurPrice = PermissionSvc.hasGeneralPermission(Generals.purprice);
    return {
      ...(orgData && { id: this.goodsId, tenantSpuId: orgData.tenantSpuId, ver: orgData.ver }),
      spuCommonDto: {
        servFlag: 1,
        name: String(value('name', '')).trim(),
        code: value('code', ''),
        ...Object.fromEntries(salePriceItems.map(({ key }) => [key, value(key)])),
        ...(isClothes && { colorIds: NO_COLOR, sizeIds: NO_SIZE }),
        servClass: value('servClass'),
        ...(orgData && { id: orgData.spuCommonDto.id }),
        flag: Number(Boolean(value('flag'))),
      },
      spuExtraDto: { docId: this.pictures.form.docId, rem: value('rem', '') },
      ...(seesPurPrice && { purprices: [{ purPrice: value('purprice') }] }),
    };
  }

  async save() {
    await this.check();
    await this.prices.settled();
    const { data } = await withConsent((consent) =>
      this.record.save({ ...this.formData(), ...(consent && { consent }) }),
    );
    runInAction(() => {
      this.hasChanges = false;
    });
    // The service is saved, whatever becomes of the device's own tables.
    await DbSyncSvc.execTasks(TABLES, true).catch(() => undefined);
    EventBus.emit(EventTypes.REFRESH_GOODS_LIST);
    return data;
  }
}
