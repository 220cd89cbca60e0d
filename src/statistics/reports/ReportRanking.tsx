import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { EmptyView } from '../../components/list/EmptyView';
import { UnreadView } from '../../components/list/UnreadView';
import { WaitingSign } from '../../components/list/WaitingSign';
import { showError } from '../../components/popup/showError';
import { type RankingColumn, RankingTable } from '../../components/ranking/RankingTable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { AnalyseBaseStore } from '../AnalyseBaseStore';

interface Props<Row, Key extends string> {
  store: AnalyseBaseStore<Row>;
  /** What the rows came to, where the store puts them together first. */
  shown?: Row[];
  subject: RankingColumn<Row>;
  columns: RankingColumn<Row, Key>[];
  orderBy: { key: string; type: 'asc' | 'desc' };
  /** Gets the column by which the user wants to sort. */
  onOrder: (key: Key) => void;
  onRefresh: () => void;
  rowHeight?: number;
}

/** The ranking of a report: the next page comes at its end, and what failed can be asked for again. */
export const ReportRanking = observer(function ReportRanking<Row, Key extends string>(
  props: Props<Row, Key>,
) {
  const { store, subject, columns, orderBy, onOrder, onRefresh, rowHeight } = props;
  const { isReloading, failure } = store;
  const rows = props.shown ?? store.rows;
  const { rowKey } = store;

  function emptiness() {
    if (isReloading) return <WaitingSign />;
    return failure ? <UnreadView error={failure} onRetry={onRefresh} /> : <EmptyView />;
  }

  return (
    <RankingTable
      rows={rows}
      rowKey={(row) => String(row[rowKey])}
      rowHeight={rowHeight}
      subject={subject}
      columns={columns}
      sort={{ sortField: orderBy.key, sortOrder: orderBy.type }}
      onSortChange={({ sortField }) => onOrder(sortField)}
      refreshing={isReloading && rows.length > 0}
      onRefresh={() => {
        store.refreshShops();
        onRefresh();
      }}
      onEndReached={() => {
        if (rows.length && !store.isNoMoreData) store.loadMore().catch(showError);
      }}
      ListFooterComponent={rows.length ? <Footer store={store} /> : null}
      emptiness={emptiness()}
    />
  );
});

type Pages = Pick<AnalyseBaseStore<unknown>, 'isNoMoreData' | 'failure' | 'loadMore'>;

const Footer = observer(function Footer({ store }: { store: Pages }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (store.isNoMoreData) return <Text style={styles.text}>{t('loadAllData')}</Text>;
  if (!store.failure) return <Text style={styles.text}>{t('listLoadingMore')}</Text>;
  return (
    <Touchable role="button" onPress={() => store.loadMore().catch(showError)}>
      <Text style={styles.text}>{t('listRetry')}</Text>
    </Touchable>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    text: { ...texts(theme).caption, height: 44, lineHeight: 44, textAlign: 'center' },
  });
}
