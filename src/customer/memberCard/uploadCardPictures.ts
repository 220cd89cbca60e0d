import { t } from '../../core/texts/i18n';
import { UploadSvc } from '../../net/UploadSvc';
import type { DefaultCardModel } from './CardModel';

/** Puts the card's new pictures on the server, and refuses a card without logo or name. */
export async function uploadCardPictures(card: DefaultCardModel) {
  const { localLogoFile, lModelDocId } = card;
  if (localLogoFile) card.change({ logoDocId: await UploadSvc.uploadPicture(localLogoFile) });
  if (lModelDocId) card.change({ modelDocId: await UploadSvc.uploadPicture(lModelDocId) });
  if (!card.logoDocId) throw new Error(t('dontUploadLogo'));
  if (!card.shopName?.trim()) throw new Error(t('dontWriteVipCardName'));
}
