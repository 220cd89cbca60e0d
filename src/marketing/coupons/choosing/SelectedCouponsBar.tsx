import type { Ref } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { BillFooterBar } from '../../../components/picker/BillFooterBar';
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
    <View ref={ref}>
      <BillFooterBar hideSpacer onConfirm={onConfirm}>
        <TouchableOpacity style={styles.count} accessibilityRole="button" onPress={onShowSelected}>
          <Text style={styles.text}>
            {t('alreadySel')} <Text style={styles.number}>{selectedNum}</Text>{' '}
            {t('couponsUnit', { num: selectedNum })}
          </Text>
        </TouchableOpacity>
      </BillFooterBar>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    count: { flex: 1, alignSelf: 'stretch', justifyContent: 'center', paddingHorizontal: 16 },
    text: { ...text.name, textDecorationLine: 'underline' },
    number: { fontWeight: '600' },
  });
}
