import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { findNewCosts, type NewCost, newCostsText, takeOverCosts } from './newCosts';
import type { SuccessParams } from './SuccessPage';

/** Says which goods of a purchase cost something else than their pages say; a tap changes these. */
export function NewCostsNotice({ data }: Pick<SuccessParams, 'data'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [costs, setCosts] = useState<NewCost[]>([]);

  useEffect(() => {
    let isOpen = true;
    findNewCosts(data, () => isOpen).then(setCosts, () => undefined);
    return () => {
      isOpen = false;
    };
  }, [data]);

  async function takeOver() {
    try {
      await takeOverCosts(costs);
      setCosts([]);
    } catch (error) {
      showError(error);
    }
  }

  if (!costs.length) return null;
  return (
    <DebouncedTouchable style={styles.notice} accessibilityRole="button" onPress={takeOver}>
      <Text style={styles.text}>{newCostsText(costs)}</Text>
      <Text style={styles.action}>{t(costs.length > 1 ? 'useNewCosts' : 'useNewCost')}</Text>
      <Text style={styles.text}>{t('newCostForAll')}</Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme).note;
  return StyleSheet.create({
    notice: { alignItems: 'center', gap: 4, marginTop: 12, marginHorizontal: 30, padding: 8 },
    text: { ...text, textAlign: 'center' },
    action: { ...text, textAlign: 'center', color: theme.colors.qk_primaryColor },
  });
}
