/*
 * Opens a popup with a sticker's card and, under it, the panel for sharing. The card is shared as
 * a picture through a ref, and the sticker's address as a link.
 */
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { SharePanel } from '../../components/picture/SharePanel';
import { PopupHost } from '../../components/popup/PopupHost';
import { forVisitors } from '../../core/forVisitors';
import { t } from '../../core/texts/i18n';
import type { Sticker } from '../Sticker';
import { StickerCard } from '../StickerCard';
import { stickerAddress } from '../stickerAddress';

type Props = Pick<Sticker, 'code' | 'shopName'>;

/** A sticker's QR code above what can be done with it. */
function PasterQrContent({ code, shopName }: Props) {
  // Card and panel share this ref. It is null until the card is mounted, so the panel must read it
  // when it acts and not while rendering.
  const card = useRef<View>(null);
  return (
    <View style={styles.page}>
      <View style={styles.rest}>
        <StickerCard ref={card} code={code} shopName={shopName} width={300} />
      </View>
      <SharePanel
        picture={card}
        link={{ title: t('stickerCardTitle'), url: forVisitors(stickerAddress(code)) }}
      />
    </View>
  );
}

/** Only its own buttons and the back key close it. */
export const PasterQrModal = {
  // The content sits at the lower edge through flex-end, in keeping with sliding in from below.
  show: (params: Props) =>
    PopupHost.show(<PasterQrContent {...params} />, {
      unique: true,
      maskClosable: false,
      animationIn: 'slideInUp',
      containerStyle: { justifyContent: 'flex-end' },
    }),
};

const styles = StyleSheet.create({
  page: { width: '100%', gap: 24 },
  rest: { alignItems: 'center' },
});
