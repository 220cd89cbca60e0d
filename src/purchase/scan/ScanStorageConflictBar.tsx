import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { Touchable } from '../../components/form/Touchable';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';

/** How many styles can't be stored yet: shows them alone, and gives them new codes at once. */
export const ScanStorageConflictBar = observer(function ScanStorageConflictBar({
  store,
}: {
  store: ScanStorageStoreV2;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const num = store.conflicts.preConflictSPUs.length;
  if (!num) return null;
  return (
    <View style={styles.bar}>
      <DebouncedTouchable
        hitSlop={7}
        style={styles.count}
        accessibilityRole="button"
        onPress={() => store.updateFilterConflictSPUMode()}
      >
        <Text style={styles.text}>{t('num_conflicting_goods_unprocessed', { num })}</Text>
        <Text style={styles.action}>
          {t(store.filterConflictSPUMode ? 'scanShowAll' : 'filter_conflicting_goods')}
        </Text>
      </DebouncedTouchable>
      {store.plans.getBatchNewCandidates().length ? (
        <Touchable
          hitSlop={6}
          style={styles.button}
          accessibilityRole="button"
          onPress={() => withLoading(() => store.plans.generateConflictBatchNew()).catch(showError)}
        >
          <Text style={styles.buttonText}>{t('scanNewCodes')}</Text>
        </Touchable>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 8,
      backgroundColor: colors.qk_secondaryNoticeBackgroundColor,
    },
    count: { flex: 1, minHeight: 30, justifyContent: 'center' },
    text: { ...text.note, color: colors.qk_primaryInfoColor },
    action: { ...text.note, color: colors.qk_primaryColor },
    button: {
      minHeight: 32,
      justifyContent: 'center',
      paddingHorizontal: 14,
      borderRadius: 16,
      backgroundColor: colors.qk_primaryColor,
    },
    buttonText: { ...text.note, color: '#FFFFFF' },
  });
}
