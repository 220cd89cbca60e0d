import { useContext, useRef } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { ActionItem } from '../../components/icons/ActionItem';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { saveView, shareView } from '../../components/picture/viewPicture';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';

interface Props {
  qrCodeContent: string;
  shopName: string;
}

const CODE_SIZE = 210;

function Sheet({ qrCodeContent, shopName }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const popup = useContext(PopupContext);
  const { width } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const card = useRef<View>(null);
  const icon = { size: 26, color: theme.colors.qk_primaryColor };
  return (
    <View style={[styles.sheet, { width, paddingBottom: bottom + 10 }]}>
      <Text role="heading" style={styles.title}>
        {t('connectCode')}
      </Text>
      <View ref={card} collapsable={false} style={styles.card}>
        <KZQRCodeImage value={qrCodeContent} size={CODE_SIZE} />
        <Text style={styles.shop}>{shopName}</Text>
        <Text style={styles.note}>{t('connectCodeNote')}</Text>
      </View>
      <View style={styles.actions}>
        <ActionItem
          title={t('share')}
          iconConfig={{ name: 'ic_share', ...icon }}
          onPress={() => shareView(card)}
        />
        <ActionItem
          title={t('saveToAlbum')}
          iconConfig={{ name: 'ic_image', ...icon }}
          onPress={() => saveView(card)}
        />
      </View>
      <Touchable role="button" style={styles.cancel} onPress={() => popup.close()}>
        <Text style={styles.cancelText}>{t('cancel')}</Text>
      </Touchable>
    </View>
  );
}

/** The code of a shop in a chain, to be scanned or to be sent. */
export const ConnectCodeSheet = {
  show: (qrCodeContent = '', shopName = '') =>
    PopupHost.show(<Sheet qrCodeContent={qrCodeContent} shopName={shopName} />, {
      maskClosable: true,
      animation: true,
      animationIn: 'slideInUp',
      animationOut: 'slideOutDown',
      containerStyle: { justifyContent: 'flex-end' },
    }),
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      maxWidth: 640,
      alignItems: 'center',
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, paddingVertical: 14 },
    // It goes to others as a picture, and looks the same on a dark screen.
    card: { alignItems: 'center', gap: 8, padding: 20, borderRadius: 12, backgroundColor: '#FFF' },
    shop: { ...text.name, color: '#333' },
    note: { ...text.note, maxWidth: 240, textAlign: 'center', lineHeight: 18, color: '#666' },
    actions: {
      width: '70%',
      flexDirection: 'row',
      justifyContent: 'space-around',
      paddingVertical: 18,
    },
    cancel: {
      alignSelf: 'stretch',
      height: 50,
      alignItems: 'center',
      justifyContent: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    cancelText: text.name,
  });
}
