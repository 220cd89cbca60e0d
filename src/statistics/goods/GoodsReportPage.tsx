import { observer } from 'mobx-react-lite';
import { type ReactElement, type ReactNode, useEffect } from 'react';
import { ListFilters } from '../../components/filter/ListFilters';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { loadInBackground } from '../../core/loading/loadAgain';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomDataCard } from '../reports/CustomDataCard';
import type { GoodsReportStore } from './GoodsReportStore';
import { SortBar } from './SortBar';

interface Props<Row> extends Pick<ScreenProps, 'navigation'> {
  title: string;
  store: GoodsReportStore<Row>;
  historyKey: string;
  renderItem: (info: { item: Row }) => ReactElement;
  /** Above the search. */
  children?: ReactNode;
}

/** Goods with their figures, between what narrows and sorts them and their sums. */
export const GoodsReportPage = observer(function GoodsReportPage(props: Props<unknown>) {
  const { title, store, historyKey, renderItem, navigation, children } = props;

  useEffect(() => {
    loadInBackground(() => store.loadShops());
  }, [store]);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView>
        {children}
        <ListFilters
          store={store}
          navigation={navigation}
          historyKey={historyKey}
          hint={t('searchByDressCodeName')}
        />
        <SortBar
          items={store.sortDataSource}
          orderBy={store.orderBy}
          isDesc={store.orderByDesc}
          onSort={(key) => {
            store.updateSort(key);
            store.reload().catch(showError);
          }}
        />
        <PagedList store={store} estimatedItemSize={98} renderItem={renderItem} />
        <CustomDataCard dataSource={store.sumBarItems} isUnknown={store.isUnknown} />
      </DuoContentSafeAreaView>
    </Page>
  );
}) as <Row>(props: Props<Row>) => ReactElement;
