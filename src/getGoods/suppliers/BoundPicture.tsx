import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { ReportingImage } from '../../components/picture/ReportingImage';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { FittingText } from '../../platform/FittingText';

interface Props {
  source?: string | string[];
  /** He is one of the shop's own suppliers. */
  isBound?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** A supplier's picture. A band across it says that his bills are known in the shop's own books. */
export function BoundPicture({ source, isBound, style }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={[styles.frame, style]}>
      <ReportingImage
        source={source}
        defaultSource={require('../../resource/img/appMarket/getGoods/shop_default.png')}
        style={styles.picture}
      />
      {isBound ? (
        <View style={styles.band}>
          <FittingText style={styles.label}>{t('bound')}</FittingText>
        </View>
      ) : null}
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    frame: { width: 50, height: 50, borderRadius: 6, overflow: 'hidden' },
    picture: { width: '100%', height: '100%' },
    band: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      height: 16,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: '#802D04',
    },
    label: {
      maxWidth: '100%',
      fontSize: 10,
      lineHeight: 14,
      fontWeight: '700',
      color: colors.qk_depthBgInfoColor,
    },
  });
}
