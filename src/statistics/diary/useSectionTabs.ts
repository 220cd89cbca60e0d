import { useRef } from 'react';
import type {
  LayoutChangeEvent,
  NativeScrollEvent,
  NativeSyntheticEvent,
  ScrollView,
} from 'react-native';

interface Tabs {
  /** The sections that are shown, from the top. */
  keys: string[];
  highlight: (key: string) => void;
}

const LONGEST_WAY_MS = 1000;

/** Ties the tabs of a long page to its sections: a press scrolls there, and scrolling moves the mark. */
export function useSectionTabs({ keys, highlight }: Tabs) {
  const scrollView = useRef<ScrollView>(null);
  const tops = useRef(new Map<string, number>());
  const heights = useRef({ visible: 0, header: 0, contentTop: 0 });
  // On the way to a pressed section the mark is there already.
  const arrival = useRef(0);

  const topOf = (key: string) => heights.current.contentTop + (tops.current.get(key) ?? 0);

  return {
    scrollView,

    onSectionLayout: (key: string) => (event: LayoutChangeEvent) => {
      tops.current.set(key, event.nativeEvent.layout.y);
    },
    onHeaderLayout(event: LayoutChangeEvent) {
      heights.current.header = event.nativeEvent.layout.height;
    },
    onContentLayout(event: LayoutChangeEvent) {
      heights.current.contentTop = event.nativeEvent.layout.y;
    },
    onLayout(event: LayoutChangeEvent) {
      heights.current.visible = event.nativeEvent.layout.height;
    },

    onScrollBeginDrag() {
      arrival.current = 0;
    },
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      if (Date.now() < arrival.current) return;
      const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
      const middle = contentOffset.y + heights.current.visible / 2;
      // The last section is short: its top never comes up to the middle.
      const isAtEnd = contentOffset.y + layoutMeasurement.height >= contentSize.height - 1;
      const key = isAtEnd ? keys.at(-1) : keys.findLast((candidate) => topOf(candidate) < middle);
      if (key) highlight(key);
    },

    press(key: string) {
      arrival.current = Date.now() + LONGEST_WAY_MS;
      highlight(key);
      scrollView.current?.scrollTo({ y: topOf(key) - heights.current.header, animated: true });
    },
  };
}
