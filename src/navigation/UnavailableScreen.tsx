import { StyleSheet, View } from 'react-native';
import { EmptyView } from '../components/list/EmptyView';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { i18n, t } from '../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from './ScreenProps';

type Props = Pick<ScreenProps, 'navigation'> & Partial<ScreenProps<{ name?: string }>>;

/** Stands for a screen that this version doesn't have, so that no tap leads nowhere. */
export function UnavailableScreen({ navigation, route }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The drawer's menu has no route.
  const name = route?.params?.name ?? route?.name ?? '';
  const hasOwnHeader = (navigation.getState()?.type as string) !== 'tab';
  return (
    <View style={styles.page}>
      {hasOwnHeader && <NavigationHeaderWithRoute navigation={navigation} />}
      <EmptyView desc={t('screenUnavailable', { name: i18n.t(name) })} />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
