import { makeObservable, observable } from 'mobx';
import { AssetImages } from '../components/picture/AssetImages';
import { getUrlFromAllByHeight } from '../components/picture/getUrlFromAllByHeight';

const picture = (url: string) => (url ? { uri: url } : AssetImages.img().SPU_DEFAULT_90);

/** What is known of one shop. */
export class ShopDetailItem {
  id = 0;
  ver?: number;
  unitId = 0;
  name = '';
  phone = '';
  tel = '';
  weChat = '';
  remark = '';
  address = '';
  houseNo = '';
  lng?: number;
  lat?: number;
  timeZone?: { id: string; name: string };
  spuGroups = '';
  chainAuthFlag = 0;
  annualRent = 0;
  shopArea = 0;
  jwCode = '';
  /** Content of the shop's own QR code. */
  qrcode = '';
  qrcodes: string[] = [];

  /** The logo's document id as the server keeps it, also where the logo can't be shown. */
  logoDocId = '';
  logoFileId = '';
  logoUrl = '';
  logoPrintFileId = '';
  printLogoUrl = '';
  /** Addresses of the photos, or their document ids where only these are known. */
  photos: string[] = [];
  photoIds: string[] = [];
  orgPhotos: string[][] = [];

  constructor(fields: Partial<ShopDetailItem> = {}) {
    Object.assign(this, fields);
    makeObservable(this, { printLogoUrl: observable });
  }

  get logoSource() {
    return picture(this.logoUrl);
  }

  get printLogoSource() {
    return picture(this.printLogoUrl);
  }

  /** At the first login the shop is known before the picture server. */
  get thumbPhotos() {
    return this.photoIds.map((id) => getUrlFromAllByHeight.docURL(id)).filter(Boolean);
  }
}
