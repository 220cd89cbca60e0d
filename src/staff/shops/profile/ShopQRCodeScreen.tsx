import { useRef } from 'react';
import { type ImageSourcePropType, StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { KZQRCodeImage } from '../../../components/picture/KZQRCodeImage';
import { saveView } from '../../../components/picture/viewPicture';
import { useLayout } from '../../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';

interface Params {
  code: string;
  centerImageSource?: ImageSourcePropType;
  tip?: string;
}

const LARGEST = 360;

/** A QR code as large as the screen allows, to be scanned or saved as a picture. */
export function ShopQRCodeScreen({ route }: ScreenProps<Params>) {
  const { code, centerImageSource, tip } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width } = useLayout();
  const card = useRef<View>(null);
  const side = Math.min(width * 0.6, LARGEST);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('shopQrCodes')} />
      <DuoContentSafeAreaView style={styles.content}>
        <View ref={card} collapsable={false} style={styles.card}>
          <KZQRCodeImage
            value={code}
            size={side}
            centerImageSource={centerImageSource}
            centerImageStyle={styles.center}
          />
          {tip ? <Text style={styles.tip}>{tip}</Text> : null}
        </View>
        <ConfirmButton
          style={styles.save}
          text={t('saveAsPicture')}
          onClick={() => saveView(card, t('saveSuccess'))}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    content: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 24 },
    card: { alignItems: 'center', gap: 12, padding: 20, borderRadius: 8, backgroundColor: '#FFF' },
    center: { width: 60, height: 60 },
    tip: { ...texts(theme).body, color: '#333' },
    save: { width: 240, height: 44 },
  });
}
