import { StyleSheet, Text, View } from 'react-native';
import { NumberInput } from '../../../components/form/NumberInput';
import { plainField } from '../../../components/form/plainField';
import { Touchable } from '../../../components/form/Touchable';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import type { useScoreRedeem } from './useScoreRedeem';

type Props = Pick<ReturnType<typeof useScoreRedeem>, 'fields' | 'error' | 'takeMost'>;

export function ScoreRedeemFields({ fields, error, takeMost }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      {fields.map((field) => (
        <View key={field.label} style={styles.item}>
          <View style={styles.itemTitle}>
            <Text style={styles.label}>{field.label}</Text>
            <Touchable hitSlop={10} accessibilityRole="button" onPress={takeMost}>
              <Text style={styles.most}>{t('atMost', { n: field.most })}</Text>
            </Touchable>
          </View>
          <NumberInput
            style={styles.input}
            accessibilityLabel={field.label}
            value={field.value}
            keyboardType="number-pad"
            selectionColor={colors.qk_primaryColor}
            onChangeText={field.change}
          />
        </View>
      ))}
      <Text style={styles.error}>{error}</Text>
    </>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    item: { marginTop: 18 },
    itemTitle: { flexDirection: 'row', justifyContent: 'space-between', marginBottom: 8 },
    label: text.body,
    most: { ...text.body, color: colors.qk_primaryColor },
    input: {
      ...plainField,
      height: 48,
      paddingHorizontal: 12,
      borderRadius: 8,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
      fontSize: ScreenScale.fontSize(20),
      color: colors.qk_primaryInfoColor,
    },
    error: { ...text.note, minHeight: 20, marginVertical: 10, color: colors.qk_redColor },
  });
}
