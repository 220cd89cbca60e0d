import type { Ref } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { GradientButton } from '../../../components/form/GradientButton';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';

interface Props {
  selectedNum?: number;
  onShowSelected: () => void;
  onConfirm: () => void;
  ref?: Ref<View>;
}

/** Counts the chosen coupons, shows them, and ends the choice. */
export function SelectedCouponsBar({ selectedNum = 0, onShowSelected, onConfirm, ref }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View ref={ref} style={styles.bar}>
      <TouchableOpacity style={styles.count} accessibilityRole="button" onPress={onShowSelected}>
        <Text style={styles.text}>
          {t('alreadySel')} <Text style={styles.number}>{selectedNum}</Text>{' '}
          {t('couponsUnit', { num: selectedNum })}
        </Text>
      </TouchableOpacity>
      <GradientButton style={styles.confirm} containerStyle={styles.center} onPress={onConfirm}>
        <Text style={styles.confirmText}>{t('confirm')}</Text>
      </GradientButton>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      height: 50,
      flexDirection: 'row',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    count: { flex: 1, justifyContent: 'center', paddingHorizontal: 16 },
    text: { ...text.name, textDecorationLine: 'underline' },
    number: { color: colors.qk_primaryColor },
    confirm: { width: 120, height: 50 },
    center: { alignItems: 'center', justifyContent: 'center' },
    confirmText: { ...text.name, color: colors.qk_depthBgInfoColor },
  });
}
