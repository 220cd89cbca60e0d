import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { ShopDetailItem } from '../../core/ShopDetailItem';
import type { ShopRecord } from './ShopRecord';

const parts = (joined?: string) => (joined ? joined.split(',') : []);

function parseContacts(text?: string): { tel?: string; weChat?: string } {
  try {
    return JSON.parse(text || '{}') ?? {};
  } catch {
    return {};
  }
}

/** A shop out of the server's three records about it; an incomplete answer gives an empty one. */
export function convertShopDetail(data?: ShopRecord): ShopDetailItem {
  const { org, address, 128: extension } = data ?? {};
  if (!org || !extension) return new ShopDetailItem();
  const { tel = '', weChat = '' } = parseContacts(org.contacts);
  const { logoFileId, logoPrintFileId, vxCaption } = extension;
  return new ShopDetailItem({
    id: org.id,
    ver: org.ver,
    unitId: org.unitId,
    name: org.name,
    phone: org.telephone,
    remark: org.remark,
    timeZone: org.timeZone
      ? { id: org.timeZone, name: org.vxCaption?.timeZone ?? org.timeZone }
      : undefined,
    tel,
    weChat,
    ...(address && {
      address: address.detailAddr ?? '',
      houseNo: address.houseNo ?? '',
      lng: address.longitude,
      lat: address.latitude,
    }),
    qrcode: extension.qrContent1,
    jwCode: extension.jwCode,
    chainAuthFlag: extension.chainAuthFlag,
    shopArea: extension.shopArea,
    annualRent: extension.annualRent,
    logoDocId: logoFileId,
    ...(logoFileId && { logoFileId, logoUrl: vxCaption?.logoFileId ?? '' }),
    ...(logoPrintFileId && { logoPrintFileId, printLogoUrl: vxCaption?.logoPrintFileId ?? '' }),
    photos: parts(org.vxCaption?.fileId),
    photoIds: parts(org.fileId),
    orgPhotos: getUrlFromAllByHeight.getOrgPhotosFormDocVxCaption(org.vxDocCaptions?.fileId),
  });
}
