import { AppConfig } from '../../core/AppConfig';
import { AppStorage } from '../../core/AppStorage';
import type { MiniProgramCard } from '../../platform/ShareSvc';
import { AiTryOnApi } from './AiTryOnApi';
import { SHARE, STORAGE_KEY_SHOW_PRICE } from './AiTryOnConstants';
import { shareAddress } from './shareAddress';

/** The card of the mini program in which customers try the goods on. */
export type TryOnCard = Omit<MiniProgramCard, 'hdImageDataFilePath'>;

interface Offer {
  styleIds: (number | string)[];
  picture: string;
  showsPrice: boolean;
  /** How many pictures the shop pays in all, and for each customer. */
  most: number;
  mostPerCustomer: number;
}

/** Opens the fitting room with these styles. */
export async function tryOnCard(offer: Offer): Promise<TryOnCard> {
  const { styleIds, picture, showsPrice, most, mostPerCustomer } = offer;
  const [{ data }, config] = await Promise.all([
    AiTryOnApi.genShareId(styleIds, Number(showsPrice), 0, most, mostPerCustomer),
    AiTryOnApi.fetchConfig(),
  ]);
  return {
    title: SHARE.CARD_TITLE_TPL.replace('%d', String(styleIds.length)),
    desc: SHARE.DESC,
    path: `${SHARE.PATH_BASE}?shareId=${encodeURIComponent(data.shareId)}`,
    userName: config.data.userName || SHARE.FALLBACK_USER_NAME,
    webpageUrl: shareAddress(data),
    thumbImageUrl: picture || SHARE.THUMB_URL,
    miniProgramType: AppConfig.IS_PRODUCT_ENV ? '0' : '2',
  };
}

/** Whether customers see what the goods cost, as it was chosen last. */
export async function knownShowsPrice() {
  const kept = await AppStorage.load({ key: STORAGE_KEY_SHOW_PRICE }).catch(() => 1);
  return Number(kept) === 1;
}

export const keepShowsPrice = (showsPrice: boolean) =>
  AppStorage.save({ key: STORAGE_KEY_SHOW_PRICE, data: Number(showsPrice) }).catch(() => undefined);
