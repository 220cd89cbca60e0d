import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';
import { comparedColumns, diaryColumns, diaryRow } from './diaryColumns';

interface Props {
  custom?: boolean;
  imgView: ReactNode;
  /** Stands above the compared figures, with a second line where their days need saying. */
  text1: string;
  subText1?: string;
  text2: string;
  text3: string;
  style?: StyleProp<ViewStyle>;
}

/** Names the columns of a section. */
export function ItemTitle({ custom, imgView, text1, subText1, text2, text3, style }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={[styles.row, style]}>
      <View style={styles.section}>{imgView}</View>
      <View style={[diaryColumns, !custom && comparedColumns]}>
        {!custom && (
          <View style={styles.column}>
            <FittingText style={styles.text} numberOfLines={2}>
              {text1}
            </FittingText>
            {subText1 ? <Text style={styles.days}>{subText1}</Text> : null}
          </View>
        )}
        <View style={styles.column}>
          <FittingText style={styles.text} numberOfLines={2}>
            {text2}
          </FittingText>
        </View>
        {!custom && (
          <View style={styles.column}>
            <FittingText style={styles.text} numberOfLines={2}>
              {text3}
            </FittingText>
          </View>
        )}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: { ...diaryRow, minHeight: 48 },
    section: {
      width: 100 * ScreenScale.widthScale(),
      paddingLeft: 15 * ScreenScale.marginScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
    },
    column: { flex: 1, alignItems: 'center', paddingHorizontal: 2 },
    text: { ...text.note, textAlign: 'center' },
    days: text.caption,
  });
}
