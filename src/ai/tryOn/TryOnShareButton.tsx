import { useEffect, useState } from 'react';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { useTheme } from '../../components/theme/ThemeKit';
import { AppConfig } from '../../core/AppConfig';
import { AppStorage } from '../../core/AppStorage';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { salePriceText } from '../../goods/prices/salePriceOf';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AiTryOnApi } from './AiTryOnApi';
import { ENTRY_ICON_NAME, SHARE, STORAGE_KEY_SHOW_PRICE } from './AiTryOnConstants';
import { AiTryOnShareModal } from './AiTryOnShareModal';
import { openRecharge } from './openRecharge';
import { ShareConfirmDialog } from './ShareConfirmDialog';
import { shareAddress } from './shareAddress';
import { shareableStyle } from './shareableStyle';

type Style = NonNullable<Awaited<ReturnType<typeof shareableStyle>>>;

async function share(style: Style, most: number, mostPerCustomer: number) {
  const kept = await AppStorage.load({ key: STORAGE_KEY_SHOW_PRICE }).catch(() => 1);
  const showsPrice = Number(kept) === 1;
  const [{ data }, config] = await withLoading(() =>
    Promise.all([
      AiTryOnApi.genShareId([style.id], Number(showsPrice), 0, most, mostPerCustomer),
      AiTryOnApi.fetchConfig(),
    ]),
  );
  const [picture] = String(style.docId).split(',');
  AiTryOnShareModal.show(
    data.shareId,
    shareAddress(data),
    stores.userStore.user?.shopName,
    getUrlFromAllByHeight.docURLWithWH(picture, 400, 400),
    style.name,
    showsPrice ? salePriceText(style as never) : '',
    AppConfig.IS_PRODUCT_ENV ? '0' : '2',
    config.data.userName || SHARE.FALLBACK_USER_NAME,
  );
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
