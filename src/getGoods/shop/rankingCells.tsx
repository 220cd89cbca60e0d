import { StyleSheet, Text, View } from 'react-native';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { RankIcon } from '../../components/ranking/RankIcon';
import { type Sort, SortItem } from '../../components/ranking/SortItem';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { times } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { percentText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import type { RankedStyle } from './GetGoodsShopDetailStore';

const LAST_BADGE = 3;

const COLUMNS: { key: keyof RankedStyle; title: TextKey }[] = [
  { key: 'purNum', title: 'gotPieces' },
  { key: 'salesNum', title: 'soldNum' },
  { key: 'sellThroughRate', title: 'sellThroughRate' },
];

export const rateText = (rate?: number | '' | null) =>
  rate === undefined || rate === null || rate === ''
    ? '-'
    : percentText(NumberUtl.toFixed(times(rate, 100), 2) || 0);

interface HeaderProps {
  sort: Sort;
  onSort: (sort: Sort) => void;
}

/** The titles of the ranking, by which it is sorted. */
export function RankingHeader({ sort, onSort }: HeaderProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={[styles.row, styles.head]}>
      <SuppStatSpuLeftHeader />
      <View style={styles.figures}>
        {COLUMNS.map(({ key, title }) => (
          <SortItem
            key={key}
            style={styles.column}
            title={t(title)}
            sortKey={key}
            sort={sort.sortField === key ? sort.sortOrder : 'none'}
            onSortChange={onSort}
          />
        ))}
      </View>
    </View>
  );
}

function SuppStatSpuLeftHeader() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <Text style={styles.goodsTitle}>{t('goods')}</Text>;
}

interface CellProps {
  item: RankedStyle & { idx: number };
  orderBy: { props: string };
}

/** A style with its place, and what the shop got and sold of it. */
export function RankedStyleRow({ item, orderBy }: CellProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <SuppStatSpuLeftCell item={item} />
      <SuppStatSpuCell item={item} orderBy={orderBy} />
    </View>
  );
}

function SuppStatSpuLeftCell({ item }: Pick<CellProps, 'item'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { idx, docId, name, tenantSpuId } = item;
  return (
    <View style={styles.goods}>
      <View style={styles.rank}>
        {idx <= LAST_BADGE ? (
          <RankIcon rank={idx} size={14} />
        ) : (
          <Text style={styles.note}>{idx}</Text>
        )}
      </View>
      <KZImageView
        name={name}
        source={getUrlFromAllByHeight.docURL(docId)}
        userInteractionEnabled={false}
        style={styles.picture}
      />
      <View style={styles.text}>
        <Text style={styles.name} numberOfLines={1}>
          {name}
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {tenantSpuId}
        </Text>
      </View>
    </View>
  );
}

export function SuppStatSpuCell({
  item,
  orderBy,
}: Omit<CellProps, 'item'> & { item: RankedStyle }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.figures}>
      {COLUMNS.map(({ key }) => (
        <Text key={key} style={[styles.figure, key === orderBy.props && styles.sorted]}>
          {key === 'sellThroughRate' ? rateText(item.sellThroughRate) : item[key]}
        </Text>
      ))}
    </View>
  );
}

/** The closing edge of a card of rows. */
export function StatListFooter() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <View style={styles.footer} />;
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      marginHorizontal: 12,
      paddingHorizontal: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { height: 40 },
    goodsTitle: { ...text.caption, flex: 1, paddingLeft: 8 },
    goods: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 8 },
    rank: { width: 22, alignItems: 'center' },
    picture: { width: 40, height: 40 },
    text: { flex: 1, minWidth: 0, gap: 2 },
    name: { ...text.note, color: colors.qk_primaryInfoColor },
    note: text.caption,
    figures: { width: '52%', flexDirection: 'row' },
    column: { width: '33.3%' },
    figure: {
      ...text.body,
      width: '33.3%',
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
    },
    sorted: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    footer: {
      height: 12,
      marginHorizontal: 12,
      borderBottomLeftRadius: 12,
      borderBottomRightRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
