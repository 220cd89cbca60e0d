/*
 * Shows pictures in a horizontal pager or a grid of four columns, below a header with the position
 * or the count. The parent owns the mode and the selection, while the measured size, the current
 * index and the zoomed page are kept here. Nothing is listed until onLayout has given a width,
 * because pages and cells are sized from it. The index ties both views together: scrolling updates
 * it, and the pager starts from it whenever it is mounted again.
 */
import { type ReactNode, useRef, useState } from 'react';
import {
  FlatList,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
} from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '../../core/texts/i18n';
import { IconFont } from '../icons/IconFont';
import { ScreenScale } from '../theme/ScreenScale';
import { GridImageItemCell } from './GridImageItemCell';
import { ImageItemCell } from './ImageItemCell';
import type { PictureSource } from './ReportingImage';

interface Props {
  photos: readonly PictureSource[];
  initialIndex?: number;
  /**
   * Runs parallel to photos: the flag at an index belongs to the picture at that index.
   */
  selected: readonly boolean[];
  /** Left out where pictures aren't selected. */
  onToggle?: (index: number) => void;
  isGrid: boolean;
  onShowPhoto: () => void;
  onBack: () => void;
  footer?: ReactNode;
}

/**
 * From this width on, the pager gets buttons for turning pages.
 */
const wideScreen = 600;

/** Pictures on black, one after another or in a grid. */
export function PhotoBrowser(props: Props) {
  const { photos, selected, onToggle, isGrid, onShowPhoto, onBack, footer } = props;
  const insets = useSafeAreaInsets();
  const [size, setSize] = useState({ width: 0, height: 0 });
  // The prop counts at the first render only; later the index follows scrolling and taps in the
  // grid.
  const [index, setIndex] = useState(props.initialIndex ?? 0);
  // Index of the page that is zoomed in, undefined when none is.
  const [zoomedPage, setZoomedPage] = useState<number>();
  const pager = useRef<FlatList>(null);
  const { width, height } = size;

  // The page changes halfway: at width 400 an offset of 620 is 1.55 and rounds to page 2. Pulling
  // beyond either end can give -1 or photos.length, which the range check drops.
  function handleScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    const page = Math.round(nativeEvent.contentOffset.x / width);
    if (page >= 0 && page < photos.length) setIndex(page);
  }

  // Doesn't set the index itself; the scrolling it starts does that through handleScroll. The
  // buttons are drawn only where a neighbour exists, which keeps index + step in range.
  function turn(step: number) {
    pager.current?.scrollToIndex({ index: index + step, animated: true });
  }

  // Every page is as wide as the view, so getItemLayout can tell offsets without measuring: at
  // width 400 page 3 starts at 1200. That lets initialScrollIndex open a page that hasn't been
  // rendered yet. Scrolling is off while the current page is zoomed, so a drag on it can't turn
  // the page.
  const pages = (
    <FlatList
      key="pages"
      ref={pager}
      data={photos}
      horizontal
      pagingEnabled
      scrollEnabled={zoomedPage !== index}
      showsHorizontalScrollIndicator={false}
      initialScrollIndex={index}
      getItemLayout={(_data, page) => ({ length: width, offset: width * page, index: page })}
      keyExtractor={(_photo, page) => String(page)}
      windowSize={3}
      onScroll={handleScroll}
      scrollEventThrottle={50}
      renderItem={({ item, index: page }) => (
        <ImageItemCell
          width={width}
          height={height}
          source={item}
          isSelected={selected[page]}
          onToggle={onToggle && (() => onToggle(page))}
          onZoomChange={(isZoomed) => setZoomedPage(isZoomed ? page : undefined)}
        />
      )}
    />
  );

  // Cells are square: a width of 400 gives 100 by 100, with the padding inside.
  const side = width / 4;
  const grid = (
    <FlatList
      key="grid"
      data={photos}
      numColumns={4}
      contentContainerStyle={{ paddingTop: insets.top + 44 }}
      keyExtractor={(_photo, page) => String(page)}
      renderItem={({ item, index: page }) => (
        <GridImageItemCell
          index={page}
          source={item}
          isSel={selected[page]}
          style={{ width: side, height: side, padding: 2 }}
          onToggle={(toggled) => {
            // Where pictures can be selected a tap on a cell selects; elsewhere it opens that
            // picture.
            if (onToggle) return onToggle(toggled);
            // Set together with the change of mode, so that the pager mounts at the tapped
            // picture.
            setIndex(toggled);
            onShowPhoto();
          }}
        />
      )}
    />
  );

  // The header lies over the content, which is why the grid starts 44 below the top inset, the
  // height of the back button.
  return (
    <GestureHandlerRootView style={styles.screen}>
      <View style={styles.content} onLayout={(event) => setSize(event.nativeEvent.layout)}>
        {width > 0 ? (isGrid ? grid : pages) : null}
        {!isGrid && width >= wideScreen && index > 0 ? (
          <TurnButton side="left" onPress={() => turn(-1)} />
        ) : null}
        {!isGrid && width >= wideScreen && index < photos.length - 1 ? (
          <TurnButton side="right" onPress={() => turn(1)} />
        ) : null}
      </View>
      <View style={[styles.header, { paddingTop: insets.top }]}>
        <TouchableOpacity
          style={styles.back}
          accessibilityRole="button"
          accessibilityLabel={t('back')}
          onPress={onBack}
        >
          <IconFont name="ic_back" size={20} color="#FFF" />
        </TouchableOpacity>
        <Text style={styles.title}>
          {isGrid ? photos.length : `${index + 1} / ${photos.length}`}
        </Text>
      </View>
      {footer}
      <View style={{ height: insets.bottom }} />
    </GestureHandlerRootView>
  );
}

/** Large screens are often used with a mouse, which can't swipe. */
function TurnButton({ side, onPress }: { side: 'left' | 'right'; onPress: () => void }) {
  // One icon serves both sides; turnLeft rotates it by half a turn.
  return (
    <TouchableOpacity
      style={[styles.turn, side === 'left' ? styles.turnLeft : styles.turnRight]}
      accessibilityRole="button"
      accessibilityLabel={t(side === 'left' ? 'previousPicture' : 'nextPicture')}
      onPress={onPress}
    >
      <IconFont name="ic_arrow_10" size={18} color="#FFF" />
    </TouchableOpacity>
  );
}

/**
 * The title's right margin equals the width of the back button, which centres the text on the
 * screen. A turn button is centred by a top of 50% less half its height, 22.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#000' },
  content: { flex: 1 },
  header: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: 0,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: '#00000066',
  },
  back: { width: 64, height: 44, paddingLeft: 16, justifyContent: 'center' },
  title: {
    flex: 1,
    marginRight: 64,
    textAlign: 'center',
    fontSize: ScreenScale.fontSize(16),
    color: '#FFF',
  },
  turn: {
    position: 'absolute',
    top: '50%',
    width: 44,
    height: 44,
    marginTop: -22,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#00000080',
  },
  turnLeft: { left: 16, transform: [{ rotate: '180deg' }] },
  turnRight: { right: 16 },
});
