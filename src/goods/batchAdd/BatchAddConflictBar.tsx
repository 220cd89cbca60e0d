import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';

/** Tells how many goods have codes that are taken, and narrows the list to them. */
export const BatchAddConflictBar = observer(function BatchAddConflictBar({
  store,
}: {
  store: BatchAddGoodsStore;
}) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const num = store.conflicts.conflictUniqueIDs.length;
  if (!num && !store.filterConflictGoodsMode) return null;
  return (
    <DebouncedTouchable
      style={styles.bar}
      accessibilityRole="button"
      onPress={() => store.toggleFilterConflictGoodsMode()}
    >
      <Text style={styles.text}>{t('num_conflicting_goods_unprocessed', { num })}</Text>
      <Text style={styles.action}>
        {t(store.filterConflictGoodsMode ? 'cancel' : 'filter_conflicting_goods')}
      </Text>
      <IconFont name="ic_arrow_10" size={10} color={colors.qk_primaryColor} />
    </DebouncedTouchable>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      minHeight: 40,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryNoticeBackgroundColor,
    },
    text: { ...text.note, flex: 1, color: colors.qk_primaryColor },
    action: { ...text.note, color: colors.qk_primaryColor },
  });
}
