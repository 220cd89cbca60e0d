import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Label } from '../../../components/form/Label';
import { IconFont } from '../../../components/icons/IconFont';
import { FontType } from '../../../components/theme/FontType';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';

interface Props {
  startDate: string;
  endDate: string;
  onPress: () => void;
}

/** The days that a list of stock changes shows. */
export function DateItemView({ startDate, endDate, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity style={styles.bar} accessibilityRole="button" onPress={onPress}>
      <View style={styles.days}>
        <Label type="date" value={startDate} style={styles.day} />
        <Text style={styles.to}>{t('to')}</Text>
        <Label type="date" value={endDate} style={styles.day} />
      </View>
      <IconFont name="ic_arrow_10_down" size={9} color="#C8C8C8" />
    </TouchableOpacity>
  );
}

function getStyles({ colors }: Theme) {
  const fontSize = ScreenScale.font(FontType.subTitle);
  return StyleSheet.create({
    bar: {
      height: 36 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 12,
      borderRadius: 6,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    days: { flex: 1, flexDirection: 'row', justifyContent: 'center', gap: 10 },
    day: { fontSize, color: colors.qk_primaryInfoColor },
    to: { fontSize, color: colors.qk_tertiaryInfoColor },
  });
}
