import { TabsView } from '../../components/filter/TabsView';

interface Props {
  /** In a pane the tabs stand close together, on a phone they share the whole width. */
  adaptiveToPane?: boolean;
  selectedIndex: number;
  tabs: string[];
  onPress: (tab: { index: number }) => void;
}

/** The tabs of the home of getting goods. */
export function GetGoodsHeader({ adaptiveToPane, selectedIndex, tabs, onPress }: Props) {
  return (
    <TabsView
      items={tabs.map((title) => ({ key: title, item: { title } }))}
      activeItemIndex={selectedIndex}
      onTabItemClick={(index) => onPress({ index })}
      tabItemStyle={adaptiveToPane && { paddingHorizontal: 16 }}
    />
  );
}
