import { useNavigation } from '@react-navigation/native';
import type { StackNavigationProp } from '@react-navigation/stack';
import type { ReactNode } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { SortItem } from '../../components/ranking/SortItem';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type {
  GoodsStatisticalBarItemModel,
  GoodsStatisticalItemModel,
  StatisticalCell,
  StatisticalTarget,
} from './statisticalTypes';

/** Gives the press that leads where something points, if it points anywhere. */
function useTargets() {
  const navigation = useNavigation<StackNavigationProp<Record<string, object | undefined>>>();
  return ({ target, routerParams }: StatisticalTarget) =>
    target ? () => navigation.push(target, routerParams) : undefined;
}

interface Sort {
  key: string;
  type: string;
}

interface Props {
  model: Omit<GoodsStatisticalBarItemModel, 'key'>;
  /** It stands above the rows of its table. */
  isHead?: boolean;
  /** By what the list is sorted. */
  sort?: Sort;
  onSort?: (key: string) => void;
  onPress?: () => void;
}

/** One row of a table, or its heads. */
export function GoodsStatisticalBarItem({ model, isHead, sort, onSort, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const text = isHead ? styles.headText : styles.text;
  const row = [styles.row, isHead && styles.head];
  const content = (
    <>
      {model.title === undefined ? null : <Text style={[text, styles.title]}>{model.title}</Text>}
      <View style={styles.cells}>
        {model.items.map((item, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: cells have no more than their place
          <View key={place} style={{ flex: item.width }}>
            {item.sortKey && onSort ? (
              <SortItem
                title={item.value}
                sortKey={item.sortKey}
                sort={sort?.key === item.sortKey ? (sort.type as 'asc' | 'desc') : 'none'}
                onSortChange={({ sortField }) => onSort(sortField)}
              />
            ) : (
              <Text style={text} numberOfLines={2}>
                {item.value}
              </Text>
            )}
          </View>
        ))}
      </View>
    </>
  );
  return (
    <Pressed style={row} onPress={onPress}>
      {content}
    </Pressed>
  );
}

/** A number that leads to its records looks like it. */
function Cell({ item, open }: { item: StatisticalCell; open?: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Pressed style={[styles.cell, { flex: item.width }]} onPress={open}>
      <Text
        style={[styles.text, open && styles.link, Number(item.value) < 0 && styles.lacking]}
        numberOfLines={2}
      >
        {item.value}
      </Text>
    </Pressed>
  );
}

interface PressedProps {
  style: StyleProp<ViewStyle>;
  onPress?: () => void;
  children: ReactNode;
}

/** A plain box where nothing opens: what lies in it can be pressed nevertheless. */
function Pressed({ style, onPress, children }: PressedProps) {
  if (!onPress) return <View style={style}>{children}</View>;
  return (
    <TouchableOpacity style={style} accessibilityRole="link" onPress={onPress}>
      {children}
    </TouchableOpacity>
  );
}

/** Rows that belong together, beside what they have in common. */
export function GoodsStatisticalItem({ model }: { model: GoodsStatisticalItemModel }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const openerOf = useTargets();
  const openGroup = openerOf(model);
  return (
    <View style={styles.row}>
      {model.title === undefined ? null : (
        <Pressed style={styles.title} onPress={openGroup}>
          <Text style={[styles.text, openGroup && styles.link]}>{model.title}</Text>
        </Pressed>
      )}
      <View style={styles.rows}>
        {model.items.map((row) => (
          <Pressed key={row.key} style={styles.cells} onPress={openerOf(row)}>
            {row.items.map((item, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: cells have no more than their place
              <Cell key={place} item={item} open={openerOf(item)} />
            ))}
          </Pressed>
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { minHeight: 36, backgroundColor: colors.qk_primaryBackgroundColor },
    headText: { ...text.caption, textAlign: 'center' },
    title: { width: '22%', justifyContent: 'center' },
    rows: { flex: 1 },
    cells: { flex: 1, minHeight: 36, flexDirection: 'row', alignItems: 'center' },
    cell: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 2 },
    text: {
      ...text.body,
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
    },
    link: { textDecorationLine: 'underline' },
    lacking: { color: colors.qk_redColor },
  });
}
