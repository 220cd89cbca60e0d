import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { getUrlFromAllByHeight } from '../../../components/picture/getUrlFromAllByHeight';
import { loadInBackground } from '../../../core/loading/loadAgain';
import type { ShopDetailItem } from '../../../core/ShopDetailItem';
import { fieldTexts, SharedRecord } from '../../../core/saving/SharedRecord';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { shopApi } from '../shopApi';

interface Fields {
  id: number;
  ver?: number;
  name: string;
  phone: string;
  tel: string;
  weChat: string;
  address: string;
  houseNo: string;
  lng?: number;
  lat?: number;
  timeZone?: { id: string; name: string };
  shopArea: string;
  annualRent: string;
  remark: string;
  logoDocId: string;
  logoPrintFileId: string;
  photoIds: string[];
}

const MOST_PHOTOS = 9;

function fieldsOf(shop: ShopDetailItem): Fields {
  const { id, ver, name, phone, tel, weChat, address, houseNo, lng, lat, remark } = shop;
  const { logoDocId, logoPrintFileId, photoIds, timeZone, shopArea, annualRent } = shop;
  return {
    id,
    ver,
    name,
    phone: phone ?? '',
    tel,
    weChat,
    address,
    houseNo,
    lng,
    lat,
    remark: remark ?? '',
    logoDocId: logoDocId ?? '',
    logoPrintFileId,
    photoIds,
    timeZone,
    shopArea: String(shopArea || ''),
    annualRent: String(annualRent || ''),
  };
}

const saveFields = ({ name, photoIds, lng, lat, ...fields }: Fields) =>
  shopApi.saveShop({
    jsonParam: {
      org: {
        id: fields.id,
        ver: fields.ver,
        name: name.trim(),
        telephone: fields.phone,
        contacts: JSON.stringify({ tel: fields.tel, weChat: fields.weChat }),
        remark: fields.remark,
        fileId: photoIds.join(),
        timeZone: fields.timeZone?.id,
      },
      address: {
        detailAddr: fields.address,
        houseNo: fields.houseNo,
        // A typed address has no place on the map; that of the former one would be wrong.
        longitude: lng ?? null,
        latitude: lat ?? null,
      },
      128: {
        logoFileId: fields.logoDocId,
        logoPrintFileId: fields.logoPrintFileId,
        shopArea: Number(fields.shopArea) || 0,
        annualRent: Number(fields.annualRent) || 0,
      },
    },
  });

/** The shop's record while it is changed. */
export class ShopForm {
  /** Unset until the record is there: nothing can be saved over one that wasn't loaded. */
  fields?: Fields = undefined;
  private saved = '';
  private readonly record = new SharedRecord<Fields, unknown>({
    send: saveFields,
    readAnew: () => this.read(),
    textOf: fieldTexts(
      {
        name: 'shopName',
        phone: 'shopPhone',
        tel: 'contactPhone',
        weChat: 'wechat',
        address: 'shopAddress',
        houseNo: 'houseNo',
        remark: 'remark',
        shopArea: 'shopArea',
        annualRent: 'annualRent',
      },
      {
        timeZone: 'timeZone',
        logoDocId: 'shopLogo',
        logoPrintFileId: 'receiptLogo',
        photoIds: 'shopPhotos',
      },
    ),
  });

  constructor(private readonly shopId: number) {
    makeAutoObservable<ShopForm, 'shopId' | 'record'>(
      this,
      { shopId: false, record: false, fields: observableRef },
      { autoBind: true },
    );
  }

  get hasChanges() {
    return Boolean(this.fields) && JSON.stringify(this.fields) !== this.saved;
  }

  get photosLeft() {
    return MOST_PHOTOS - (this.fields?.photoIds.length ?? 0);
  }

  change(fields: Partial<Fields>) {
    if (this.fields) this.fields = { ...this.fields, ...fields };
  }

  async load() {
    const fields = await this.read();
    this.record.opened(fields);
    runInAction(() => {
      this.fields = fields;
      this.saved = JSON.stringify(fields);
    });
  }

  private async read() {
    const shop = await stores.shopManageStore.loadCurrentShopInfo(this.shopId);
    // An incomplete answer reads as an empty shop, which a save would make of it.
    if (!shop.id) throw new Error(t('serverFailed'));
    return fieldsOf(shop);
  }

  addPhotos(ids: string[]) {
    this.change({ photoIds: [...(this.fields?.photoIds ?? []), ...ids] });
  }

  removePhoto(id: string) {
    this.change({ photoIds: this.fields?.photoIds.filter((photo) => photo !== id) });
  }

  async save() {
    const { fields, shopId } = this;
    if (!fields) return;
    await this.record.save(fields);
    runInAction(() => {
      this.saved = JSON.stringify(fields);
    });
    await this.load().catch(() => undefined);
    await followShop(shopId, this.fields?.name.trim() ?? '');
  }
}

export const pictureOf = (docId: string) => getUrlFromAllByHeight.docURL(docId);

/** Home, drawer, bills and receipts show the new record at once. */
async function followShop(shopId: number, name: string) {
  const { commonStore, shopManageStore, userStore } = stores;
  loadInBackground(shopManageStore.loadAllShops);
  if (shopId !== commonStore.shopId) return;
  const { user } = userStore;
  if (user) await userStore.saveUser({ ...user, shopName: name });
  await loadInBackground(async () => {
    await shopManageStore.loadCurrentShopInfo(shopId);
    runInAction(() => {
      commonStore.shopDetail = shopManageStore.detail;
    });
  });
  shopManageStore.getShopList();
}
