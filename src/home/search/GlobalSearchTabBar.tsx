import { StyleSheet } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { TabBar } from './TabBar';

interface Props {
  navigationState: { index: number; routes: { key: string; title: string }[] };
  jumpTo: (key: string) => void;
}

/** The kinds of results. */
export function GlobalSearchTabBar({ navigationState, jumpTo }: Props) {
  const { index, routes } = navigationState;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TabBar
      style={styles.bar}
      itemWidth={55}
      items={routes}
      activeKey={routes[index]?.key}
      jumpTo={jumpTo}
    />
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    bar: { backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
