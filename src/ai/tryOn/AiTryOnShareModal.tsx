import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { GoodsShareSheet } from '../../goods/share/GoodsShareSheet';
import { downloadShareImage } from '../../platform/downloadShareImage';
import type { TryOnCard } from './tryOnCard';

interface Props {
  card: TryOnCard;
  shopName?: string;
  name: string;
  price?: string;
}

/** Hands goods to customers who may try them on. */
export const AiTryOnShareModal = {
  show: ({ card, shopName = '', ...goods }: Props) =>
    GoodsShareSheet.show({
      ...goods,
      picture: card.thumbImageUrl,
      url: card.webpageUrl,
      hint: t('aiTryOnScan', { shop: shopName }),
      async miniProgram() {
        const hdImageDataFilePath = await downloadShareImage(card.thumbImageUrl);
        track('UA_AI_TRY_ON_SHARE');
        return { ...card, hdImageDataFilePath };
      },
    }),
};
