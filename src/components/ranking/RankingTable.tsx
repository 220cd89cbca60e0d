import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  Animated,
  FlatList,
  type FlatListProps,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type ScrollView,
  StyleSheet,
  Text,
  View,
} from 'react-native';
import { figureText } from '../../core/texts/figureText';
import { animatesNatively } from '../../platform/animatesNatively';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { RankIcon } from './RankIcon';
import { type Sort, SortItem } from './SortItem';

export interface RankingColumn<Row, Key extends string = string> {
  /** Names the column in a sort. */
  key: Key;
  title: string;
  width?: number;
  isSortable?: boolean;
  /** The text of the cell, or what it draws. */
  cell: (row: Row) => ReactNode;
}

interface Props<Row, Key extends string>
  extends Pick<
    FlatListProps<Row>,
    'onEndReached' | 'ListFooterComponent' | 'refreshing' | 'onRefresh'
  > {
  rows: readonly Row[];
  rowKey: (row: Row) => string;
  /** What is ranked. It stays in sight, as the rank does. */
  subject: Omit<RankingColumn<Row>, 'isSortable'>;
  columns: RankingColumn<Row, Key>[];
  sort?: Sort;
  onSortChange?: (sort: Sort<Key>) => void;
  rowHeight?: number;
  emptiness?: ReactNode;
}

const RANK_WIDTH = 44;
const SUBJECT_WIDTH = 130;
const COLUMN_WIDTH = 100;
const HEAD_HEIGHT = 44;

/** A figure that lacks only its last digits would be read as a smaller one: its column comes into sight. */
function withoutCutFigure(widths: number[], room: number) {
  let end = 0;
  for (const width of widths) {
    end += width;
    const hidden = end - room;
    if (hidden > 0) return hidden < width / 5 ? widths.map((each) => (each * room) / end) : widths;
  }
  return widths;
}

/** Ranked records with as many figures as there are: rank and name stay while the rest moves aside. */
export function RankingTable<Row, Key extends string>(props: Props<Row, Key>) {
  const { rows, rowKey, subject, columns, sort, onSortChange, rowHeight = 60 } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [offset] = useState(() => new Animated.Value(0));
  const [room, setRoom] = useState({ width: 0, height: 0 });

  const scale = ScreenScale.widthScale();
  const rankWidth = RANK_WIDTH * scale;
  const nameWidth = (subject.width ?? SUBJECT_WIDTH) * scale;
  const figureWidths = withoutCutFigure(
    columns.map((column) => (column.width ?? COLUMN_WIDTH) * scale),
    room.width - rankWidth - nameWidth,
  );
  const wanted = [nameWidth, ...figureWidths];
  const wantedWidth = wanted.reduce((sum, width) => sum + width, rankWidth);
  // Few columns share the whole width.
  const spare = Math.max(0, room.width - wantedWidth) / wanted.length;
  const [subjectWidth, ...widths] = wanted.map((width) => width + spare);
  const width = Math.max(wantedWidth, room.width);
  const staying = { transform: [{ translateX: offset }] };

  const table = useRef<ScrollView>(null);
  const movedBy = useRef(0);
  const sortedBy = columns.findIndex(({ key }) => key === sort?.sortField);
  const bringIntoSight = useEffectEvent((place: number) => {
    if (!room.width || place < 0) return;
    const start = widths.slice(0, place).reduce((sum, each) => sum + each, 0);
    const hidden = start + widths[place] - (room.width - rankWidth - subjectWidth);
    const x = Math.min(start, Math.max(hidden, movedBy.current));
    if (x !== movedBy.current) table.current?.scrollTo({ x });
  });
  // The order can be chosen elsewhere than in the head.
  useEffect(() => bringIntoSight(sortedBy), [sortedBy]);

  const head = ({ key, title, isSortable }: RankingColumn<Row, Key>) =>
    isSortable ? (
      <SortItem
        title={title}
        sortKey={key}
        sort={sort?.sortField === key ? sort.sortOrder : 'none'}
        onSortChange={onSortChange}
      />
    ) : (
      <Text style={styles.headText}>{title}</Text>
    );

  function renderRow({ item, index }: { item: Row; index: number }) {
    const background = index % 2 ? styles.odd : styles.even;
    return (
      <View style={[styles.row, background, { height: rowHeight }]}>
        <Animated.View style={[styles.staying, background, staying]}>
          <View style={[styles.cell, { width: rankWidth }]}>
            {index < 3 && sort?.sortOrder !== 'asc' ? (
              <RankIcon rank={index + 1} size={30} showType="icon" />
            ) : (
              <Text style={styles.text}>{index + 1}</Text>
            )}
          </View>
          <View style={[styles.subject, { width: subjectWidth }]}>{content(subject, item)}</View>
        </Animated.View>
        {columns.map((column, place) => (
          <View key={column.key} style={[styles.figure, { width: widths[place] }]}>
            {content(column, item, styles.figureText)}
          </View>
        ))}
      </View>
    );
  }

  function content({ cell }: RankingColumn<Row>, row: Row, style = styles.text) {
    const shown = cell(row);
    if (typeof shown !== 'string' && typeof shown !== 'number') return shown;
    return (
      <Text style={style} numberOfLines={2}>
        {typeof shown === 'number' ? figureText(shown) : shown}
      </Text>
    );
  }

  return (
    <View
      style={styles.table}
      onLayout={({ nativeEvent }) => {
        const { width: wide, height } = nativeEvent.layout;
        setRoom({ width: wide, height });
      }}
    >
      <Animated.ScrollView
        ref={table}
        horizontal
        bounces={false}
        scrollEventThrottle={16}
        onScroll={Animated.event([{ nativeEvent: { contentOffset: { x: offset } } }], {
          useNativeDriver: animatesNatively,
          listener: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
            movedBy.current = nativeEvent.contentOffset.x;
          },
        })}
      >
        <View style={{ width, height: room.height }}>
          <View style={[styles.row, styles.head]}>
            <Animated.View style={[styles.staying, styles.head, staying]}>
              <View style={{ width: rankWidth }} />
              <View style={[styles.subject, styles.headSubject, { width: subjectWidth }]}>
                <Text style={styles.headText}>{subject.title}</Text>
              </View>
            </Animated.View>
            {columns.map((column, place) => (
              <View key={column.key} style={[styles.figure, { width: widths[place] }]}>
                {head(column)}
              </View>
            ))}
          </View>
          <FlatList
            data={rows}
            keyExtractor={rowKey}
            renderItem={renderRow}
            getItemLayout={(_rows, index) => ({
              length: rowHeight,
              offset: rowHeight * index,
              index,
            })}
            onEndReached={props.onEndReached}
            onEndReachedThreshold={0.3}
            refreshing={props.refreshing}
            onRefresh={props.onRefresh}
            ListFooterComponent={props.ListFooterComponent}
          />
        </View>
      </Animated.ScrollView>
      {!rows.length && <View style={styles.emptiness}>{props.emptiness}</View>}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const cellText = { ...text.body, color: colors.qk_primaryInfoColor };
  return StyleSheet.create({
    table: { flex: 1 },
    row: { flexDirection: 'row' },
    head: { height: HEAD_HEIGHT, backgroundColor: colors.qk_primaryBackgroundColor },
    headText: { ...text.caption, textAlign: 'right' },
    // Above the columns, which pass beneath.
    staying: { flexDirection: 'row', alignItems: 'center', zIndex: 1 },
    even: { backgroundColor: colors.qk_secondaryBackgroundColor },
    odd: { backgroundColor: colors.qk_primaryBackgroundColor },
    cell: { alignItems: 'center', justifyContent: 'center', paddingHorizontal: 4 },
    figure: { alignItems: 'flex-end', justifyContent: 'center', paddingHorizontal: 6 },
    subject: { justifyContent: 'center', paddingRight: 8, overflow: 'hidden' },
    headSubject: { alignItems: 'flex-start' },
    text: cellText,
    figureText: { ...cellText, textAlign: 'right' },
    emptiness: {
      ...StyleSheet.absoluteFill,
      top: HEAD_HEIGHT,
      alignItems: 'center',
      justifyContent: 'center',
    },
  });
}
