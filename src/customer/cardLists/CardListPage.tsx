import { observer } from 'mobx-react-lite';
import { type ReactElement, type ReactNode, useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { TabsView } from '../../components/filter/TabsView';
import { HelpDocButton } from '../../components/guide/HelpDocButton';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { EventBus } from '../../core/events/EventBus';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { CardListStore } from './CardListStore';

interface Props<Row> {
  store: CardListStore<Row>;
  title: string;
  /** The states that it shows apart, the first one at first. */
  tabs?: readonly (readonly [flag: number, title: TextKey])[];
  searchHint?: string;
  /** In the header. */
  action?: { title: string; run: () => void };
  /** Rows can change with each of these. */
  follows?: readonly string[];
  /** Above the rows, and scrolls with them. */
  children?: ReactElement | null;
  footer?: ReactNode;
  /** The document that explains it all. */
  helpDocId?: string;
  renderItem: (info: { item: Row }) => ReactElement;
}

/** A list of cards, ranks or who has them. */
export const CardListPage = observer(function CardListPage(props: Props<unknown>) {
  const { store, title, tabs, searchHint, action, follows, children, footer, helpDocId } = props;
  const reload = () => store.reload().catch(showError);
  const search = (text: string) => {
    store.setSearchToken(text);
    reload();
  };

  useEffect(() => {
    const follow = () => store.reload().catch(() => undefined);
    return EventBus.on(follows ?? [], follow);
  }, [store, follows]);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItem={action?.title}
        onRightClickHandler={action?.run}
      />
      <DuoContentSafeAreaView>
        {tabs ? (
          <TabsView
            items={tabs.map(([key, name]) => ({ key, item: { title: t(name) } }))}
            activeItemIndex={tabs.findIndex(([flag]) => flag === store.flag)}
            onTabItemClick={(index) => {
              if (tabs[index][0] === store.flag) return;
              store.showState(tabs[index][0]);
              reload();
            }}
          />
        ) : null}
        {searchHint ? (
          <SearchView hint={searchHint} defaultValue={store.searchToken} onTextChange={search} />
        ) : null}
        <PagedList
          store={store}
          ListHeaderComponent={children}
          ItemSeparatorComponent={undefined}
          contentContainerStyle={[styles.rows, helpDocId !== undefined && styles.aboveHelp]}
          keyboardShouldPersistTaps="handled"
          renderItem={props.renderItem}
        />
        {footer}
        {helpDocId === undefined ? null : <HelpDocButton docId={helpDocId} />}
      </DuoContentSafeAreaView>
    </Page>
  );
}) as <Row>(props: Props<Row>) => ReactElement;

const styles = StyleSheet.create({
  rows: { paddingVertical: 10 },
  aboveHelp: { paddingBottom: 80 },
});
