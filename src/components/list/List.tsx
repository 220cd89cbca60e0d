import {
  memo,
  type ReactElement,
  type Ref,
  useEffect,
  useImperativeHandle,
  useMemo,
  useReducer,
  useRef,
} from 'react';
import {
  ActivityIndicator,
  FlatList,
  type FlatListProps,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Platform,
  SectionList,
  type SectionListProps,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { t } from '../../core/texts/i18n';
import { PullToRefresh } from '../../platform/PullToRefresh';
import { scrollDefaults } from '../../platform/scrollDefaults';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { ListCell } from './ListCell';
import { RefreshState } from './RefreshState';
import { WaitingSign } from './WaitingSign';

// biome-ignore lint/suspicious/noExplicitAny: the list shows whatever rows its caller draws
type Row = any;
// biome-ignore lint/suspicious/noExplicitAny: the handle of either platform list
type ListHandle = any;

type PlatformProps = Omit<Partial<FlatListProps<Row>>, 'data' | 'renderItem'> &
  Omit<Partial<SectionListProps<Row, Row>>, 'renderItem' | keyof FlatListProps<Row>>;

type RenderItem = (info: { item: Row; index: number; section?: Row }) => ReactElement | null;

export interface ListProps extends PlatformProps {
  mode?: 'FlatList' | 'SectionList';
  data?: readonly Row[];
  sections?: readonly Row[];
  renderItem?: RenderItem;
  refreshState?: RefreshState;
  onHeaderRefresh?: (state: RefreshState) => void;
  /** Left out when there is nothing more to load. */
  onFooterRefresh?: (state: RefreshState) => void;
  headFreshEnable?: boolean;
  footerRefreshingText?: string;
  footerFailureText?: string;
  footerNoMoreDataText?: string;
  footerContainerStyle?: StyleProp<ViewStyle>;
  footerTextStyle?: StyleProp<TextStyle>;
  /** Scroll events, but for the pull at the end that loads the next page. */
  onScrollFunc?: (event: NativeScrollEvent) => void;
  listRef?: Ref<ListHandle>;
}

const noRows: readonly Row[] = [];

/** A list, flat or in sections, that is pulled down to refresh and loads on at its end. */
export const List = memo(function List(props: ListProps) {
  const {
    mode = 'FlatList',
    data = noRows,
    sections = noRows,
    refreshState,
    onHeaderRefresh,
    onFooterRefresh,
    headFreshEnable = true,
    footerRefreshingText,
    footerFailureText,
    footerNoMoreDataText,
    footerContainerStyle,
    footerTextStyle,
    onScrollFunc,
    listRef,
    renderItem,
    ...others
  } = props;
  const { colors } = useTheme();
  const rows = mode === 'FlatList' ? data : sections;
  const isEmpty = rows.length === 0;
  const isRefreshing = refreshState === RefreshState.HeaderRefreshing;
  // Without rows it is told in their place.
  const footerState = isEmpty && refreshState === RefreshState.Failure ? undefined : refreshState;
  const list = useTopAfterRefresh(isRefreshing, rows);
  useImperativeHandle(listRef, () => list.current);
  const canLoadMore = refreshState === RefreshState.Idle && !isEmpty;
  const scroll = useScrollReport(canLoadMore && Boolean(onFooterRefresh), onScrollFunc);
  const renderRow = useKeptRows(renderItem, rows, others.extraData);
  const { initialNumToRender = 10, numColumns = 1 } = others;
  const drawnData = useFirstRowsFirst(data, isRefreshing, initialNumToRender * numColumns);
  const rowCount =
    mode === 'FlatList' ? rows.length : rows.reduce((sum, section) => sum + section.data.length, 0);
  const handleEndReached = useNextPage(canLoadMore, isRefreshing, rowCount, () =>
    onFooterRefresh?.(RefreshState.FooterRefreshing),
  );

  function handleHeaderRefresh() {
    if (!headFreshEnable || isRefreshing || refreshState === RefreshState.FooterRefreshing) return;
    onHeaderRefresh?.(RefreshState.HeaderRefreshing);
  }

  const platformProps = {
    ref: list,
    refreshControl: (
      <PullToRefresh
        refreshing={isRefreshing && !isEmpty}
        onRefresh={handleHeaderRefresh}
        tintColor={colors.qk_tertiaryInfoColor}
        colors={[colors.qk_tertiaryInfoColor]}
      />
    ),
    onEndReached: drawnData === data ? handleEndReached : undefined,
    onEndReachedThreshold: 0.2,
    // Fewer rows at a time and ahead than the platform's own setting: a quick scroll stays smooth.
    maxToRenderPerBatch: 4,
    windowSize: 7,
    ListFooterComponent: (
      <PagingFooter
        state={footerState}
        texts={[footerRefreshingText, footerFailureText, isEmpty ? '' : footerNoMoreDataText]}
        containerStyle={footerContainerStyle}
        textStyle={footerTextStyle}
        onRetry={() =>
          onFooterRefresh ? onFooterRefresh(RefreshState.FooterRefreshing) : handleHeaderRefresh()
        }
      />
    ),
    renderItem: renderRow,
    CellRendererComponent: ListCell,
    ...scrollDefaults,
    ...scroll,
    ...others,
    // With rows the content keeps its own height, by which the platform list knows its end.
    contentContainerStyle: [
      isEmpty && styles.fill,
      isEmpty && (others.ListHeaderComponent ? styles.emptyUnderHeader : styles.empty),
      others.contentContainerStyle,
    ],
    ...(isEmpty && isRefreshing && { ListEmptyComponent: WaitingSign }),
  } as unknown as FlatListProps<Row> & SectionListProps<Row, Row>;

  if (mode === 'FlatList') return <FlatList {...platformProps} data={drawnData} />;
  if (mode === 'SectionList') return <SectionList {...platformProps} sections={sections} />;
  return null;
});

/**
 * The end of a page that doesn't fill the screen is reached while the page still counts as loading,
 * and the platform list tells it only once: the next page follows as soon as it can. One that can't
 * be loaded isn't asked for again until the user comes back to the end.
 */
function useNextPage(canLoad: boolean, isRefreshing: boolean, count: number, load: () => void) {
  const reachedWith = useRef(0);
  const askedWith = useRef(0);

  function ask() {
    askedWith.current = count;
    load();
  }

  useEffect(() => {
    if (isRefreshing) askedWith.current = 0;
  }, [isRefreshing]);
  useEffect(() => {
    if (canLoad && reachedWith.current === count && askedWith.current !== count) ask();
  });

  return () => {
    if (canLoad) ask();
    else reachedWith.current = count;
  };
}

/** The first page of another search begins at its top, wherever the former one was left. */
function useTopAfterRefresh(isRefreshing: boolean, rows: readonly Row[]) {
  const list = useRef<ListHandle>(null);
  const shown = useRef(rows);
  shown.current = rows;
  useEffect(() => {
    if (!isRefreshing) return;
    const before = shown.current;
    return () => {
      if (shown.current === before) return;
      list.current?.getScrollResponder()?.scrollTo({ y: 0, animated: false });
    };
  }, [isRefreshing]);
  return list;
}

/**
 * The platform list replaces all its rows in one go. What a refresh brings is drawn as the very first
 * page is: what the screen shows at once, the rest in steps.
 */
function useFirstRowsFirst(rows: readonly Row[], isRefreshing: boolean, count: number) {
  const last = useRef({ rows, isRefreshing });
  const [, drawRest] = useReducer((times: number) => times + 1, 0);
  const isNew = last.current.isRefreshing && rows[0] !== last.current.rows[0];
  const hasRest = isNew && rows.length > count;
  useEffect(() => {
    last.current = { rows, isRefreshing };
    if (hasRest) drawRest();
  });
  return hasRest ? rows.slice(0, count) : rows;
}

/**
 * The platform list draws all its cells anew at each step of a scroll. Rows are kept as they are
 * until the list gets other data or another way to draw them.
 */
function useKeptRows(renderItem: RenderItem | undefined, rows: unknown, extraData: unknown) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: new data may hold rows changed in place
  return useMemo(() => {
    if (!renderItem) return undefined;
    const kept = new WeakMap<object, { index: number; section: Row; row: ReactElement | null }>();
    const render: RenderItem = (info) => {
      const { item, index, section } = info;
      if (typeof item !== 'object' || item === null) return renderItem(info);
      const last = kept.get(item);
      if (last && last.index === index && last.section === section) return last.row;
      const row = renderItem(info);
      kept.set(item, { index, section, row });
      return row;
    };
    return render;
  }, [renderItem, rows, extraData]);
}

function useScrollReport(loadsMoreAtEnd: boolean, report?: (event: NativeScrollEvent) => void) {
  const isTouched = useRef(false);
  const last = useRef<NativeScrollEvent>(undefined);
  useEffect(() => {
    isTouched.current = false;
    last.current = undefined;
  });
  if (!report) return {};

  return {
    scrollEventThrottle: 16,
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      const { contentOffset, contentSize, contentInset, layoutMeasurement } = nativeEvent;
      const isDragged = isTouched.current || Platform.OS === 'android';
      const movesDown = last.current && contentOffset.y > last.current.contentOffset.y;
      const end = contentSize.height + (contentInset?.bottom ?? 0) - layoutMeasurement.height;
      const isBottomPull = isDragged && movesDown && contentOffset.y + 0.1 >= end;
      last.current = nativeEvent;
      if (!(isBottomPull && loadsMoreAtEnd)) report(nativeEvent);
    },
    onTouchStart() {
      isTouched.current = true;
    },
    onTouchEnd() {
      isTouched.current = false;
    },
    onTouchCancel() {
      isTouched.current = false;
    },
  };
}

interface FooterProps {
  state?: RefreshState;
  texts: [refreshing?: string, failure?: string, noMoreData?: string];
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  onRetry: () => void;
}

/** Equally high in every state: a change of height would count as reaching the end again. */
function PagingFooter(props: FooterProps) {
  const { state, containerStyle, textStyle, onRetry } = props;
  const theme = useTheme();
  const footer = withPropsStyles(theme, getFooterStyles);
  const [refreshing, failure, noMoreData] = props.texts;
  const box = [footer.box, containerStyle];
  const text = [footer.text, textStyle];

  if (state === RefreshState.FooterRefreshing) {
    return (
      <View style={box}>
        <ActivityIndicator size="small" color={theme.colors.qk_secondaryInfoColor} />
        <Text style={[text, footer.besideSpinner]}>{refreshing ?? t('listLoadingMore')}</Text>
      </View>
    );
  }
  if (state === RefreshState.Failure) {
    return (
      <TouchableOpacity style={box} accessibilityRole="button" onPress={onRetry}>
        <Text style={text}>{failure ?? t('listRetry')}</Text>
      </TouchableOpacity>
    );
  }
  if (state === RefreshState.NoMoreData) {
    return (
      <View style={box}>
        <Text style={text}>{noMoreData ?? t('loadAllData')}</Text>
      </View>
    );
  }
  return <View style={box} />;
}

const styles = StyleSheet.create({
  fill: { flexGrow: 1 },
  empty: { justifyContent: 'center' },
  emptyUnderHeader: { justifyContent: 'space-between' },
});

function getFooterStyles(theme: Theme) {
  const roles = texts(theme);
  return StyleSheet.create({
    box: {
      height: 44,
      padding: 10,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
    },
    text: roles.note,
    besideSpinner: { marginLeft: 7 },
  });
}
