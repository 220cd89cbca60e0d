/*
 * Feeds a ranking table with 10,000 generated goods and sorts them on the client. The sort state
 * goes to the table, which reports a new one through `onSortChange`; that recomputes the rows and
 * passes them down again.
 */
import { useMemo, useState } from 'react';
import { Text, View } from 'react-native';
import { RankingTable } from '../../components/ranking/RankingTable';
import type { Sort } from '../../components/ranking/SortItem';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

const COUNT = 10_000;

const styles = ['连衣裙', '衬衫', '风衣', '牛仔裤', '超长名称的双排扣羊毛混纺大衣'];
/**
 * Remainders make the figures look scattered yet come out the same at every start. For n = 1 the
 * row is A1002, 衬衫, with 7919 % 997 = 940 sold and 104729 % 99,991 = 4738 in money. Names repeat
 * every five rows, so only `id` can serve as the row key.
 */
const goods = Array.from({ length: COUNT }, (_, n) => ({
  id: `A${1001 + n}`,
  name: styles[n % styles.length],
  salesNum: (n * 7919) % 997,
  salesMoney: (n * 104729) % 99_991,
  stock: (n * 31) % 211,
  returned: n % 13,
  profit: (n * 7907) % 30_011,
}));

/**
 * Each key must be a numeric field of `goods`, because the sort subtracts the values and the cells
 * format them. `as const` keeps the keys as literal types, which the sort below relies on.
 */
const figures = [
  { key: 'salesNum', title: '销售数' },
  { key: 'salesMoney', title: '销售额' },
  { key: 'stock', title: '库存' },
  { key: 'returned', title: '退货数' },
  { key: 'profit', title: '利润' },
] as const;

export default function Ranking() {
  const text = texts(useTheme());
  const [sort, setSort] = useState<Sort>({ sortField: 'salesNum', sortOrder: 'desc' });
  // Sorts a copy, since `sort` works in place and `goods` is shared by the whole module.
  // Descending flips the sign: 940 against 0 gives -940, which puts 940 first. Equal values,
  // frequent in `returned` with its 13 possible figures, keep their order from `goods`.
  const rows = useMemo(() => {
    // The cast holds because only the columns made from `figures` are marked sortable; the subject
    // column isn't.
    const field = sort.sortField as (typeof figures)[number]['key'];
    const sign = sort.sortOrder === 'asc' ? 1 : -1;
    return [...goods].sort((a, b) => sign * (a[field] - b[field]));
  }, [sort]);
  return (
    <RankingTable
      rows={rows}
      rowKey={({ id }) => id}
      subject={{
        key: 'name',
        title: '货品',
        cell: ({ id, name }) => (
          <View>
            <Text style={text.body} numberOfLines={1}>
              {name}
            </Text>
            <Text style={text.caption}>{id}</Text>
          </View>
        ),
      }}
      columns={figures.map(({ key, title }) => ({
        key,
        title,
        isSortable: true,
        cell: (row: (typeof goods)[0]) => row[key].toLocaleString('en'),
      }))}
      sort={sort}
      onSortChange={setSort}
    />
  );
}
