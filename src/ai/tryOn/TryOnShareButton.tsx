import { useEffect, useState } from 'react';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { useTheme } from '../../components/theme/ThemeKit';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { salePriceText } from '../../goods/prices/salePriceOf';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ENTRY_ICON_NAME } from './AiTryOnConstants';
import { AiTryOnShareModal } from './AiTryOnShareModal';
import { openRecharge } from './openRecharge';
import { ShareConfirmDialog } from './ShareConfirmDialog';
import { shareableStyle } from './shareableStyle';
import { knownShowsPrice, tryOnCard } from './tryOnCard';

type Style = NonNullable<Awaited<ReturnType<typeof shareableStyle>>>;

async function share(style: Style, most: number, mostPerCustomer: number) {
  const showsPrice = await knownShowsPrice();
  const [pictureId] = String(style.docId).split(',');
  const picture = getUrlFromAllByHeight.docURLWithWH(pictureId, 400, 400);
  const card = await withLoading(() =>
    tryOnCard({ styleIds: [style.id], picture, showsPrice, most, mostPerCustomer }),
  );
  AiTryOnShareModal.show({
    card,
    shopName: stores.userStore.user?.shopName,
    name: style.name,
    price: showsPrice ? salePriceText(style as never) : '',
  });
}

interface Props extends Pick<ScreenProps, 'navigation'> {
  goodsId: number | string;
}

/** Lets customers try a style on; goods without a picture have no such button. */
export function TryOnShareButton({ goodsId, navigation }: Props) {
  const { colors } = useTheme();
  const [style, setStyle] = useState<Style>();

  useEffect(() => {
    let isCurrent = true;
    loadInBackground(async () => {
      const found = await shareableStyle(goodsId);
      if (isCurrent) setStyle(found);
    });
    return () => {
      isCurrent = false;
    };
  }, [goodsId]);

  if (!style) return null;
  const ask = () =>
    ShareConfirmDialog.ask({
      onConfirm: (...limits) => share(style, ...limits).catch(showError),
      onRecharge: () => openRecharge(navigation),
    }).catch(showError);
  return (
    <DebouncedTouchable
      accessibilityRole="button"
      accessibilityLabel={t('aiTryOn')}
      style={{ minHeight: 44, justifyContent: 'center' }}
      onPress={ask}
    >
      <IconFont name={ENTRY_ICON_NAME} size={22} color={colors.qk_primaryInfoColor} />
    </DebouncedTouchable>
  );
}
