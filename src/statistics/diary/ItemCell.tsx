import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { i18n, isChineseLocale } from '../../core/texts/i18n';
import { FittingText } from '../../platform/FittingText';
import { comparedColumns, diaryColumns, diaryRow } from './diaryColumns';

interface Props {
  /** What the row is about. */
  text0: string;
  /** The figure of the compared period. */
  text1: string;
  /** The figure of the period. */
  text2: string;
  /** By how much it changed. */
  text3: string;
  improve: boolean;
  /** Any days are shown, with nothing to compare them with. */
  custom?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** In China and Japan what grows is red, elsewhere what is lost. */
const isRiseRed = () => isChineseLocale() || i18n.locale === 'ja';

export function ItemCell({ text0, text1, text2, text3, improve, custom, style }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const isKnown = /\d/.test(text3);
  const needsSign = improve && /^\d/.test(text3);
  const changeColor = improve === isRiseRed() ? styles.red : styles.green;
  return (
    <View style={[styles.row, style]}>
      <View style={styles.title}>
        <FittingText style={styles.label} numberOfLines={3}>
          {text0}
        </FittingText>
      </View>
      <View style={[diaryColumns, !custom && comparedColumns]}>
        {!custom && <FittingText style={[styles.figure, styles.former]}>{text1}</FittingText>}
        <FittingText style={styles.figure}>{text2}</FittingText>
        {!custom && (
          <FittingText style={[styles.figure, isKnown ? changeColor : styles.former]}>
            {needsSign ? `+${text3}` : text3}
          </FittingText>
        )}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { ...diaryRow, minHeight: 74 * ScreenScale.heightScale() },
    title: {
      width: 100 * ScreenScale.widthScale(),
      paddingLeft: 15 * ScreenScale.marginScale(),
    },
    label: { ...text.body, color: colors.qk_primaryInfoColor },
    figure: { ...text.value, flex: 1, paddingHorizontal: 4, textAlign: 'center' },
    former: { color: colors.qk_secondaryInfoColor },
    red: { color: colors.qk_redColor },
    green: { color: colors.qk_greenColor },
  });
}
