/*
 * Draws a table that scrolls both ways: a vertical list lies inside a horizontal scroll view, and
 * the title column is shifted against the horizontal scrolling so that it seems to stand still.
 * The table measures its room first and derives the column widths from it. One animated offset is
 * shared by the head and all rows, which keeps their titles aligned without rendering again during
 * a scroll. Opening a row only changes its model; the shops appear once the caller passes new
 * rows.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Animated, FlatList, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { animatesNatively } from '../../platform/animatesNatively';
import { FittingText } from '../../platform/FittingText';
import { PullToRefresh } from '../../platform/PullToRefresh';
import type { GoodsInvModel } from './GoodsInvModel';

/**
 * The model's `key` identifies the row in the list. It ends with the shop's id, which is blank for
 * a sum, so '1_2_' and its shop '1_2_11' stay apart.
 */
interface Row {
  model: GoodsInvModel;
  /**
   * Decides the background, the kind of title and whether the row can be opened.
   */
  isShop: boolean;
}

interface Props {
  rows: readonly Row[];
  /** Of the figures. */
  titles: readonly string[];
  /** Each colour and size opens into its shops. */
  showsShops: boolean;
  /**
   * Drives only the pull to refresh indicator; the rows stay visible meanwhile.
   */
  isRefreshing: boolean;
  onRefresh: () => void;
}

/**
 * Used for the styles and for the widths below, which have to agree for the columns to line up.
 */
const TITLE_WIDTH = 112;
/**
 * Below this width the table scrolls sideways instead of squeezing its figures further.
 */
const NARROWEST_FIGURE = 60;

/** Figures by colour and size, whose names stay in sight while the figures are scrolled. */
export function StockFigureTable(props: Props) {
  const { rows, titles, showsShops, isRefreshing, onRefresh } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Made once by the initialiser and kept for the life of the table; a new value at each render
  // would lose the scroll position.
  const [offset] = useState(() => new Animated.Value(0));
  // Zero until the first layout. The measured height is needed inside the horizontal scroll view,
  // where the vertical list would otherwise have no limit to scroll within.
  const [room, setRoom] = useState({ width: 0, height: 0 });
  // The figures share what the titles leave. With five titles, a room of 612 gives (612 - 112) / 5
  // = 100 each, while 362 would give 50 and is raised to 60. Before the first layout the share is
  // negative, and the minimum applies as well.
  const figureWidth = Math.max(NARROWEST_FIGURE, (room.width - TITLE_WIDTH) / titles.length);
  // At 362 the content is 112 + 5 * 60 = 412 wide, so it can be scrolled by 50. At 612 both sides
  // are equal and nothing scrolls.
  const width = Math.max(room.width, TITLE_WIDTH + titles.length * figureWidth);
  const caption = `${stores.commonStore.spec1.name}/${stores.commonStore.spec2.name}`;
  // Moves a title to the right by as much as the content has moved to the left: after scrolling by
  // 50 it is shifted by 50 and stays at the edge.
  const staying = { transform: [{ translateX: offset }] };
  return (
    <View style={styles.table} onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout)}>
      <Animated.ScrollView
        horizontal
        bounces={false}
        scrollEventThrottle={16}
        onScroll={Animated.event([{ nativeEvent: { contentOffset: { x: offset } } }], {
          useNativeDriver: animatesNatively,
        })}
      >
        <View style={{ width, height: room.height }}>
          <View style={[styles.row, styles.head]}>
            <Animated.View style={[styles.title, styles.head, staying]}>
              <FittingText style={styles.headText} numberOfLines={2}>
                {caption}
              </FittingText>
            </Animated.View>
            {titles.map((title) => (
              <View key={title} style={{ width: figureWidth }}>
                <FittingText style={styles.headText} numberOfLines={2}>
                  {title}
                </FittingText>
              </View>
            ))}
          </View>
          <FlatList
            data={rows}
            keyExtractor={({ model }) => model.key}
            initialNumToRender={12}
            refreshControl={<PullToRefresh refreshing={isRefreshing} onRefresh={onRefresh} />}
            renderItem={({ item }) => (
              <FigureRow {...item} {...{ staying, figureWidth, showsShops }} />
            )}
          />
        </View>
      </Animated.ScrollView>
    </View>
  );
}

interface RowProps extends Row {
  /**
   * The shift of the title column, the same object that the head uses.
   */
  staying: object;
  figureWidth: number;
  showsShops: boolean;
}

/**
 * An observer of its own, so that a change of `isOpen` or of the figures renders this row again
 * even if the list doesn't.
 */
const FigureRow = observer(function FigureRow(props: RowProps) {
  const { model, isShop, staying, figureWidth, showsShops } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // Set on the title cell as well as on the row: the figures slide beneath that cell, and without
  // a background of its own they would show through.
  const look = isShop ? styles.shop : styles.sku;
  return (
    <View style={[styles.row, look]}>
      <Animated.View style={[styles.title, look, staying]}>
        {showsShops && !isShop ? (
          <TouchableOpacity
            style={styles.opener}
            accessibilityRole="button"
            aria-expanded={model.isOpen}
            onPress={() => model.toggle()}
          >
            <Text style={[styles.name, styles.fill]} numberOfLines={2}>
              {model.colorSizeTitle}
            </Text>
            <IconFont
              name={model.isOpen ? 'ic_arrow_10_up' : 'ic_arrow_10_down'}
              size={10}
              color={colors.qk_tertiaryInfoColor}
            />
          </TouchableOpacity>
        ) : (
          <Text style={isShop ? styles.shopName : styles.name} numberOfLines={2}>
            {isShop ? model.shopName : model.colorSizeTitle}
          </Text>
        )}
      </Animated.View>
      {model.details.map((num, index) => (
        <Text
          // biome-ignore lint/suspicious/noArrayIndexKey: the columns never move
          key={index}
          style={[styles.num, index === 0 && styles.sold, { width: figureWidth }]}
        >
          {num}
        </Text>
      ))}
    </View>
  );
});

/**
 * The title's `zIndex` keeps it above the figures that come after it in the row and would
 * otherwise be painted over it.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    table: { flex: 1 },
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    head: { minHeight: 36, backgroundColor: colors.qk_tertiaryBackgroundColor },
    headText: { ...text.caption, paddingHorizontal: 2, textAlign: 'center' },
    sku: { backgroundColor: colors.qk_secondaryBackgroundColor },
    shop: { backgroundColor: colors.qk_primaryBackgroundColor },
    title: {
      zIndex: 1,
      width: TITLE_WIDTH,
      minHeight: 43,
      justifyContent: 'center',
      paddingHorizontal: 8,
    },
    opener: { minHeight: 43, flexDirection: 'row', alignItems: 'center', gap: 4 },
    fill: { flex: 1 },
    name: { ...text.body, textAlign: 'center', color: colors.qk_primaryInfoColor },
    shopName: { ...text.note, paddingLeft: 7 },
    num: { ...text.value, textAlign: 'center' },
    sold: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
