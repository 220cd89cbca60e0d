import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { formatYearMonthCn } from './aiTryOnUtils';

interface Props {
  yearMonth: string;
  canNext: boolean;
  onPrev: () => void;
  onNext: () => void;
}

export function MonthSwitcher({ yearMonth, canNext, onPrev, onNext }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Touchable role="button" aria-label={t('aiTryOnMonthBefore')} hitSlop={10} onPress={onPrev}>
        <Text style={styles.arrow}>‹</Text>
      </Touchable>
      <Text style={styles.month}>{formatYearMonthCn(yearMonth)}</Text>
      <Touchable
        role="button"
        aria-label={t('aiTryOnMonthAfter')}
        hitSlop={10}
        disabled={!canNext}
        onPress={onNext}
      >
        <Text style={[styles.arrow, !canNext && styles.grey]}>›</Text>
      </Touchable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 12 },
    arrow: { ...text.figure, width: 28, lineHeight: 32, textAlign: 'center' },
    grey: { opacity: 0.25 },
    month: { ...text.heading, minWidth: 110, textAlign: 'center' },
  });
}
