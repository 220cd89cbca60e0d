/*
 * Shows a sticker's card with a panel for sharing below it. The panel gets the card's ref as the
 * picture and the sticker's address, passed through forVisitors, as the link. Nothing is loaded:
 * code and shop name come with the route.
 */
import { useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { SharePanel } from '../../components/picture/SharePanel';
import { PopupContext } from '../../components/popup/ModalContainer';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { forVisitors } from '../../core/forVisitors';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { StickerCard } from '../StickerCard';
import { stickerAddress } from '../stickerAddress';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

const MARGINS = 64;
const WIDEST = 400;

/** A sticker's QR code, to be sent or saved. */
export function TouchStickerShare({
  navigation,
  route,
}: ScreenProps<{ code: string; shopName?: string }>) {
  const { common, share: styles } = useTouchStickerThemedStyle();
  const { title } = useTouchStickerConstant().share;
  // The shorter side counts, so turning the device keeps the card's size. A window of 390 by 844
  // gives 390 - 64 = 326; one of 820 by 1180 would give 756 and is held at 400.
  const { width, height } = useLayout();
  // Null until the card is mounted, so it can't be used while rendering.
  const card = useRef<View>(null);
  const { code, shopName } = route.params;
  return (
    <View style={common.page}>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView style={common.page}>
        <ScrollView contentContainerStyle={styles.content}>
          <StickerCard
            ref={card}
            code={code}
            shopName={shopName}
            width={Math.min(WIDEST, Math.min(width, height) - MARGINS)}
          />
        </ScrollView>
        {/* The page ends as a sheet would. */}
        <PopupContext value={{ close: async () => navigation.goBack() }}>
          <SharePanel picture={card} link={{ title, url: forVisitors(stickerAddress(code)) }} />
        </PopupContext>
      </DuoContentSafeAreaView>
    </View>
  );
}
