/*
 * Shows the analysis of goods as tabs, each drawing one page inside the safe area. One list of
 * pages drives everything: its key is the route's name, the key of the title's text and what the
 * tracking compares. The tab for warnings joins only in certain modes of the shop.
 */
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { createVxTabNavigator, type TabChange } from '../../navigation/createVxTabNavigator';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsInvStatisScreen } from './GoodsInvStatisScreen';
import { GoodsInvWarnScreen } from './GoodsInvWarnScreen';
import { GoodsPropertyPage } from './GoodsPropertyPage';

/**
 * Made once for the module; made while rendering, it would be a new component type each time and
 * its tabs would lose their state.
 */
const Tab = createVxTabNavigator();

const INV_STATIS = 'invStatis';

const WARNING_MODES = ['1', '2'];

/** The shop's goods by their properties, where their pieces are, and of which there are too few. */
export function GoodsAnalysisScreen({ navigation }: ScreenProps) {
  const isWarned = WARNING_MODES.includes(stores.commonStore.rofaInvWarningMode);
  const pages = [
    { key: 'propertyAnalysis', Page: GoodsPropertyPage },
    { key: INV_STATIS, Page: GoodsInvStatisScreen },
    ...(isWarned ? [{ key: 'invWarning', Page: GoodsInvWarnScreen } as const] : []),
  ] as const;
  return (
    <Tab.Navigator
      lazy
      tabBarOptions={{ contentStyle: 'dark-content', isSpread: true }}
      beforeTabChange={({ index, state, commit }: TabChange) => {
        // Only opening this tab is tracked, but commit is called for whichever tab was chosen.
        if (state.routes[index].name === INV_STATIS) track('UA_STOCK_STATISTICS');
        commit();
      }}
    >
      {pages.map(({ key, Page }) => (
        <Tab.Screen key={key} name={key} options={{ title: t(key) }}>
          {() => (
            <DuoContentSafeAreaView>
              <Page navigation={navigation} />
            </DuoContentSafeAreaView>
          )}
        </Tab.Screen>
      ))}
    </Tab.Navigator>
  );
}
