/*
 * Draws an icon button that makes one style into a card for customers. A press opens the confirm
 * dialog; its answer carries the two limits on pictures, with which share builds the card and
 * hands it to the share modal. The dialog can also lead to the recharge page instead. Failures of
 * the dialog and of the sharing both end in showError.
 */
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { useTheme } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { priceForCustomers } from '../../goods/prices/salePriceOf';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ENTRY_ICON_NAME } from './AiTryOnConstants';
import { AiTryOnShareModal } from './AiTryOnShareModal';
import { openRecharge } from './openRecharge';
import { ShareConfirmDialog } from './ShareConfirmDialog';
import type { ShareableStyle } from './shareableStyle';
import { knownShowsPrice, tryOnCard } from './tryOnCard';

async function share(style: ShareableStyle, most: number, mostPerCustomer: number) {
  // Read once and used for both the share and the price text, so that the two can't disagree.
  const showsPrice = await knownShowsPrice();
  // docId may hold several ids: "12,15" gives "12", the picture on the card.
  const [pictureId] = String(style.docId).split(',');
  const picture = getUrlFromAllByHeight.docURLWithWH(pictureId, 400, 400);
  const card = await withLoading(() =>
    tryOnCard({ styleIds: [style.id], picture, showsPrice, most, mostPerCustomer }),
  );
  AiTryOnShareModal.show({
    card,
    shopName: stores.userStore.user?.shopName,
    name: style.name,
    price: showsPrice ? priceForCustomers(style as never) : '',
  });
}

interface Props extends Pick<ScreenProps, 'navigation'> {
  style: ShareableStyle;
}

/** Lets customers try a style on. */
export function TryOnShareButton({ style, navigation }: Props) {
  const { colors } = useTheme();
  const ask = () =>
    ShareConfirmDialog.ask({
      // The limits arrive as the total, then the number per customer. share has its own catch, so
      // that its failure is shown even if the dialog doesn't wait for it.
      onConfirm: (...limits) => share(style, ...limits).catch(showError),
      onRecharge: () => openRecharge(navigation),
    }).catch(showError);
  return (
    <DebouncedTouchable
      accessibilityRole="button"
      accessibilityLabel={t('aiTryOn')}
      style={{ minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' }}
      onPress={ask}
    >
      <IconFont name={ENTRY_ICON_NAME} size={22} color={colors.qk_primaryInfoColor} />
    </DebouncedTouchable>
  );
}
