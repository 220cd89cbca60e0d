/*
 * Draws a single line of warning while `takesOffTooMuch` holds in the store, and nothing
 * otherwise. As an observer it needs no props beside the store to follow that value.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import type { SaleEditorStore } from '../SaleEditorStore';

/** Stands above the foot of a sale whose goods cost more by an activity than without it. */
export const ActivityPriceWarning = observer(function ActivityPriceWarning(props: {
  store: SaleEditorStore;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!props.store.takesOffTooMuch) return null;
  return <Text style={styles.warning}>{t('activityPriceWarning')}</Text>;
});

/**
 * Height and line height are both 30, which centres the one line of text vertically; change them
 * together.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    warning: {
      ...texts(theme).caption,
      height: 30,
      lineHeight: 30,
      textAlign: 'center',
      color: colors.qk_primaryColor,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
  });
}
