import { useRef } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { saveView } from '../../components/picture/viewPicture';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { forVisitors } from '../../core/forVisitors';
import { t } from '../../core/texts/i18n';

function ServiceCard() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const card = useRef<View>(null);

  return (
    <Pressable onLongPress={() => saveView(card, t('codeSavedInLibrary'))}>
      <View ref={card} collapsable={false} style={styles.card}>
        <KZQRCodeImage size={200} value={forVisitors(`${AppConfig.commonWebDocUrl}service`)} />
        <Text style={styles.text}>{t('scanQrCodeToAddFriends')}</Text>
      </View>
    </Pressable>
  );
}

/** Shows how to reach somebody who can help; a long press keeps the code. */
export const showServiceQRCode = () => PopupHost.show(<ServiceCard />, { unique: true });

function getStyles(theme: Theme) {
  return StyleSheet.create({
    card: { alignItems: 'center', gap: 12, padding: 24, borderRadius: 10, backgroundColor: '#fff' },
    text: { ...texts(theme).caption, color: '#4a5059' },
  });
}
