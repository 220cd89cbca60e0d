import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { findNewCosts, type NewCost, takeOverCost } from './newCosts';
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
      await withLoading(async () => {
        for (const one of costs) await takeOverCost(one);
      });
      setCosts([]);
      Toast.success(t('saveSuccess'));
    } catch (error) {
      showError(error);
    }
  }

  if (!costs.length) return null;
  const [{ name, cost, former }, ...others] = costs;
  const text = others.length
    ? t('newCosts', { num: costs.length })
    : t('newCost', { name, cost: moneyText(cost), former: moneyText(former) });
  return (
    <DebouncedTouchable style={styles.notice} accessibilityRole="button" onPress={takeOver}>
      <Text style={styles.text}>{text}</Text>
      <Text style={styles.action}>{t(others.length ? 'useNewCosts' : 'useNewCost')}</Text>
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
