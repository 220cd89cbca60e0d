import { StyleSheet, View } from 'react-native';
import { EmptyView } from '../components/list/EmptyView';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { type TextKey, t } from '../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../navigation/ScreenProps';

/** Stands for what only a service outside of the shop's system can do. */
export function OutsideServiceScreen({ route }: ScreenProps<{ title: TextKey }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const name = t(route.params.title);
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={name} />
      <EmptyView desc={t('needsOutsideService', { name })} />
    </View>
  );
}

const getStyles = ({ colors }: Theme) =>
  StyleSheet.create({ page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor } });
