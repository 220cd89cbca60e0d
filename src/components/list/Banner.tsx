import { Fragment, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  Pressable,
  ScrollView,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { stopsHere } from '../../platform/stopsHere';
import { kitTheme } from '../theme/kitTheme';
import { useTheme, withPropsStyles } from '../theme/ThemeKit';

interface Props<T> {
  data: readonly T[];
  renderItem: (item: T, index: number) => ReactNode;
  autoScroll?: boolean;
  /** Milliseconds between two pages. */
  scrollTimeInterval?: number;
  indicatorPosition?: 'left' | 'center' | 'right';
  indicatorItemStyle?: StyleProp<ViewStyle>;
  renderIndicatorItem?: (isSelected: boolean, index: number) => ReactNode;
  onSelectedChanged?: (index: number) => void;
  onDidClickItem?: (item: T, index: number) => void;
  style?: StyleProp<ViewStyle>;
}

const alignments = { left: 'flex-start', center: 'center', right: 'flex-end' } as const;

/** Pages that advance by themselves. */
export function Banner<T>({
  data,
  renderItem,
  autoScroll = true,
  scrollTimeInterval = 3000,
  indicatorPosition = 'center',
  indicatorItemStyle,
  renderIndicatorItem,
  onSelectedChanged,
  onDidClickItem,
  style,
}: Props<T>) {
  const theme = useTheme();
  const { h_spacing_xs: margin } = withPropsStyles(theme, kitTheme);
  const scrollView = useRef<ScrollView>(null);
  const [width, setWidth] = useState(0);
  const [page, setPage] = useState(0);
  const [isTouched, setTouched] = useState(false);
  const count = data.length;
  const latestPage = useRef(page);
  latestPage.current = page;

  // Turned or folded, a phone would go on showing the place where the page was, not the page.
  useLayoutEffect(() => {
    scrollView.current?.scrollTo({ x: latestPage.current * width, animated: false });
  }, [width]);

  // The timer starts anew with each page, so that a page that was swiped to stays its whole time. While
  // another screen covers it, browsers turn nothing: it goes on trying.
  useEffect(() => {
    if (!autoScroll || isTouched || !width || count < 2) return;
    const timer = setInterval(() => {
      scrollView.current?.scrollTo({ x: ((page + 1) % count) * width, animated: true });
    }, scrollTimeInterval);
    return () => clearInterval(timer);
  }, [autoScroll, isTouched, width, count, page, scrollTimeInterval]);

  function handleScroll(x: number) {
    const next = Math.round(x / width);
    if (next === page || !data[next]) return;
    setPage(next);
    onSelectedChanged?.(next);
  }

  return (
    <View style={style} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      <ScrollView
        ref={scrollView}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={32}
        onScroll={({ nativeEvent }) => width && handleScroll(nativeEvent.contentOffset.x)}
        onTouchStart={() => setTouched(true)}
        onTouchEnd={() => setTouched(false)}
        onTouchCancel={() => setTouched(false)}
      >
        {data.map((item, index) => (
          <Pressable
            // biome-ignore lint/suspicious/noArrayIndexKey: a page is known by its place
            key={index}
            style={[{ width }, stopsHere]}
            onPress={() => onDidClickItem?.(item, index)}
          >
            {renderItem(item, index)}
          </Pressable>
        ))}
      </ScrollView>
      {count > 1 && (
        <View style={[styles.dots, { justifyContent: alignments[indicatorPosition] }]}>
          {data.map((_item, index) =>
            renderIndicatorItem ? (
              // biome-ignore lint/suspicious/noArrayIndexKey: a dot is known by its place
              <Fragment key={index}>{renderIndicatorItem(index === page, index)}</Fragment>
            ) : (
              <View
                // biome-ignore lint/suspicious/noArrayIndexKey: a dot is known by its place
                key={index}
                style={[
                  styles.dot,
                  { margin, backgroundColor: index === page ? '#ffffff' : '#ffffff80' },
                  indicatorItemStyle,
                ]}
              />
            ),
          )}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  dots: {
    position: 'absolute',
    left: 8,
    right: 8,
    bottom: 4,
    flexDirection: 'row',
    pointerEvents: 'none',
  },
  dot: { width: 10, height: 10, borderRadius: 5 },
});
