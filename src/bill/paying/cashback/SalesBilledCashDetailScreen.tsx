/*
 * Lists the steps by which a sale's cash back was reckoned, one box for each. The texts come
 * ready-made with the route and are shown unchanged in the order given, so whoever navigates here
 * has to pass items, even if empty.
 */
import { ScrollView, StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';

/** How the cash back of a sale came about. */
export function SalesBilledCashDetailScreen({ route }: ScreenProps<{ items: string[] }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('consumerCashback')} />
      <ScrollView contentContainerStyle={styles.content}>
        {route.params.items.map((item, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two steps may read the same
          <Text key={index} style={styles.step}>
            {item}
          </Text>
        ))}
      </ScrollView>
    </Page>
  );
}

/**
 * Built from the theme passed in, so that the boxes take their colours and text sizes from the
 * theme in use.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { gap: 10, padding: 16 },
    step: {
      ...text.body,
      padding: 14,
      borderRadius: 8,
      color: colors.qk_primaryInfoColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
