import { observer } from 'mobx-react-lite';
import { SearchView } from '../../components/filter/SearchView';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { fieldScroll } from '../../components/list/fieldScroll';
import { PagedList } from '../../components/list/PagedList';
import { TickedBar } from '../../components/list/TickedBar';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AskGoodsSuggestCell } from './AskGoodsSuggestCell';
import type { AskGoodsSuggestStore } from './AskGoodsSuggestStore';

/** What the shop should ask for, by what it sold. */
export const AskGoodsSuggestScreen = observer(function AskGoodsSuggestScreen({
  navigation,
  route,
}: ScreenProps<{ store: AskGoodsSuggestStore }>) {
  const { store } = route.params;
  const reload = () => store.reload().catch(showError);

  /** What is ticked further down follows the new rule too. */
  const renew = () => store.reloadShown().catch(showError);

  async function add() {
    endEditing();
    const lines = store.getDetails();
    if (!lines.length) return Toast.show(t('tickProposals'));
    try {
      await withLoading(async () => store.editStore.addDetails(lines));
      store.clear();
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('replenishProposals')}
        navigationRightItem={t('rule')}
        onRightClickHandler={() =>
          navigation.navigate('AskGoodsRuleEditScreen', { onSaved: renew })
        }
      />
      <DuoContentSafeAreaView>
        <SearchView
          hint={t('searchByNameSku')}
          defaultValue={store.searchToken}
          onTextChange={(text) => {
            store.setSearchToken(text);
            reload();
          }}
        />
        <PagedList
          renderScrollComponent={fieldScroll}
          store={store}
          emptyText={t('nothingToReplenish')}
          renderItem={({ item }) => <AskGoodsSuggestCell store={store} row={item} />}
        />
        <TickedBar
          ticked={store.ticked}
          rows={store.dataSource}
          list={store}
          renderItem={({ item }) => <AskGoodsSuggestCell store={store} row={item} />}
          action={t('addToAsk')}
          onPress={add}
        />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});
