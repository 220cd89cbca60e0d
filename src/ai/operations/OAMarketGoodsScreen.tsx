/*
 * Lists goods that don't sell and starts an activity with them. The bar's button opens a sheet of
 * offer types; choose() turns the chosen position into a type, and start() gathers the goods and
 * opens the editor for that type. Ticks live in the store, which cells and bar share. If nothing
 * is ticked, most of the work shifts to start(), which may have to fetch all matching goods first.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { TickedBar } from '../../components/list/TickedBar';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { closeWithEditor } from '../../marketing/activities/closeWithEditor';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActType, offers } from './ActType';
import { MarketGoodsCell } from './MarketGoodsCell';
import { OAMarketGoodsStore } from './OAMarketGoodsStore';
import type { MarketGoods } from './OperationsSvc';
import { SuggestionPage } from './SuggestionPage';

interface Params {
  /** Called once an activity was made of the goods. */
  onComplete?: () => void;
}

/** Goods that nobody buys, and the ways to put them on offer. */
export const OAMarketGoodsScreen = observer(function OAMarketGoodsScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new OAMarketGoodsStore());
  const renderRow = useCallback(
    ({ item }: { item: MarketGoods }) => (
      <MarketGoodsCell item={item} store={store} navigation={navigation} />
    ),
    [store, navigation],
  );

  async function start(type: ActType) {
    // The table of offers decides which editor opens, which right is asked for, and whether goods
    // must be ticked one by one.
    const { kind, condition, takesTickedOnly } = offers[type];
    const { navigate } = ownedNavigation(navigation);
    // Wraps the caller's onComplete, which may be missing, together with this screen's navigation
    // and route, so that the editor gets a single callback to report to.
    const onComplete = closeWithEditor({ navigation, route }, route.params?.onComplete);
    try {
      // With three goods ticked, those three are taken. With none ticked, all matching goods are
      // fetched, unless the offer takes ticked goods only: then the list is empty and nothing is
      // fetched.
      const spus =
        store.ticked.size || takesTickedOnly
          ? store.selected
          : await withLoading(() => store.loadAllMatchedSpus());
      // Without the right to add this kind of activity no editor opens, and the ticks stay as they
      // are.
      if (!PermissionSvc.hasPermissionAndShowMessage(kind.add)) return;
      // Read after the wait, so that it follows the rule the store holds by then. It is undefined
      // if the rule gives no days.
      const { actDateRange } = store;
      navigate(kind.editor, { spus, fromOperation: true, actDateRange, condition, onComplete });
    } catch (error) {
      showError(error);
    }
  }

  function choose() {
    // The options are made from types in the same order, as the sheet answers with a position
    // only. Filtering or sorting one without the other would start the wrong offer.
    const types = Object.values(ActType);
    const options = types.map((type) => t(offers[type].title));
    ActionSheet.showActionSheetWithOptions({ options }, (index) => {
      // A negative index means that nothing was chosen, so nothing starts.
      if (index >= 0) start(types[index]);
    });
  }

  return (
    <SuggestionPage
      title={t('unsalableOffers')}
      store={store}
      navigation={navigation}
      route={route}
      bar={
        <>
          {store.ticked.size ? null : <Text style={styles.note}>{t('noneTickedMeansAll')}</Text>}
          <TickedBar
            ticked={store.ticked}
            rows={store.dataSource}
            list={store}
            renderItem={renderRow}
            action={t('createActivity')}
            onPress={choose}
          />
        </>
      }
    >
      <PagedList
        store={store}
        estimatedItemSize={110}
        emptyText={t('nothingToOffer')}
        renderItem={renderRow}
      />
    </SuggestionPage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    note: {
      ...texts(theme).caption,
      paddingHorizontal: 16,
      paddingVertical: 6,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
  });
}
