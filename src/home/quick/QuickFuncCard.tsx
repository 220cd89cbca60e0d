/*
 * Draws the user's favourite functions as a card with a heading, and nothing at all while there
 * are none. As an observer it follows the store, so the card comes and goes with the list.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { QuickFuncView } from './QuickFuncView';

/** On wide windows the user's functions stand below the figures, where there is room for them. */
export const QuickFuncCard = observer(function QuickFuncCard({
  navigation,
}: Pick<ScreenProps, 'navigation'>) {
  // Must stay above the early return: hooks have to run in the same order in each drawing, whether
  // the list is empty or not.
  const styles = withPropsStyles(useTheme(), getStyles);
  const { favorites } = stores.quickFuncStore;
  if (!favorites.length) return null;
  return (
    <View style={styles.card}>
      <Text role="heading" style={styles.title}>
        {t('quickFunctions')}
      </Text>
      <QuickFuncView navigation={navigation} items={favorites} />
    </View>
  );
});

/**
 * The gap separates heading and functions, so neither needs a margin.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    card: {
      padding: 16,
      gap: 12,
      borderRadius: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: texts(theme).heading,
  });
}
