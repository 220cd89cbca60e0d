import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { SearchBar } from '../../../components/filter/SearchBar';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { PagedList } from '../../../components/list/PagedList';
import { showError } from '../../../components/popup/showError';
import { SortItem } from '../../../components/ranking/SortItem';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { type TextKey, t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useCouponChanges } from '../useCouponChanges';
import type { CouponFiguresStore } from './CouponFiguresStore';

export interface FigureColumn<Row> {
  /** The field by which the column is sorted. */
  key: string;
  title: TextKey;
  text: (row: Row) => string | number;
}

interface Props<Row> {
  title: string;
  /** Leads on from the header. */
  action?: { text: string; onPress: () => void };
  store: CouponFiguresStore<Row>;
  hint: string;
  subject: string;
  name: (row: Row) => string;
  columns: readonly FigureColumn<Row>[];
  onPress: (row: Row) => void;
}

/** What coupons have come to, as rows with three figures each. */
export const CouponFiguresPage = observer(function CouponFiguresPage(
  // biome-ignore lint/suspicious/noExplicitAny: the caller's rows, typed below
  props: Props<any>,
) {
  const { title, action, store, hint, subject, name, columns, onPress } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  useCouponChanges(store);
  const reload = () => store.reload().catch(showError);
  // What is being typed isn't asked yet, or the next page would be that of another list.
  function search(text: string) {
    store.setSearchToken(text);
    reload();
  }
  const { sortField, sortOrder } = store.sort;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItem={action?.text}
        onRightClickHandler={action?.onPress}
      />
      <DuoContentSafeAreaView>
        <SearchBar hint={hint} onSubmitSearch={search} />
        <View style={[styles.row, styles.head]}>
          <Text style={[styles.subject, styles.headText]}>{subject}</Text>
          {columns.map((column) => (
            <SortItem
              key={column.key}
              style={styles.column}
              title={t(column.title)}
              sortKey={column.key}
              sort={sortField === column.key ? sortOrder : 'none'}
              onSortChange={(sort) => {
                store.setSort(sort);
                reload();
              }}
            />
          ))}
        </View>
        <PagedList
          store={store}
          extraData={sortField}
          renderItem={({ item }) => (
            <View style={styles.row}>
              <Touchable
                style={styles.subject}
                hitSlop={10}
                accessibilityRole="button"
                onPress={() => onPress(item)}
              >
                <Text style={styles.name} numberOfLines={2}>
                  {name(item)}
                </Text>
                <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
              </Touchable>
              {columns.map(({ key, text }) => (
                <Text
                  key={key}
                  style={[styles.column, styles.figure, key === sortField && styles.sorted]}
                >
                  {text(item)}
                </Text>
              ))}
            </View>
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}) as <Row>(props: Props<Row>) => React.ReactElement;

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { minHeight: 40, backgroundColor: colors.qk_primaryBackgroundColor },
    headText: text.note,
    subject: { flex: 1.8, flexDirection: 'row', alignItems: 'center', gap: 6 },
    name: { ...text.body, flexShrink: 1 },
    column: { flex: 1, justifyContent: 'center', alignItems: 'flex-end', paddingRight: 12 },
    figure: {
      ...text.body,
      textAlign: 'right',
      color: colors.qk_secondaryInfoColor,
    },
    sorted: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
