import { useTheme } from '../../components/theme/ThemeKit';
import { i18n } from '../../core/texts/i18n';
import { TabBar } from '../../home/search/TabBar';

interface Props {
  navigationState: { index: number; routes: { key: string; title: string }[] };
  jumpTo: (key: string) => void;
}

/** The titles are text keys, so that they follow the language. */
export function FuncSettingTabBar({ navigationState, jumpTo }: Props) {
  const { index, routes } = navigationState;
  const { colors } = useTheme();
  return (
    <TabBar
      style={{ backgroundColor: colors.qk_secondaryBackgroundColor }}
      items={routes.map(({ key, title }) => ({ key, title: i18n.t(title) }))}
      activeKey={routes[index]?.key}
      jumpTo={jumpTo}
    />
  );
}
