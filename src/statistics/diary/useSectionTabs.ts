import { useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView, View } from 'react-native';

interface Tabs {
  /** The sections that are shown, from the top. */
  keys: string[];
  highlight: (key: string) => void;
}

const LONGEST_WAY_MS = 1000;

/** Ties the tabs of a long page to its sections: a press scrolls there, and scrolling moves the mark. */
export function useSectionTabs({ keys, highlight }: Tabs) {
  const scrollView = useRef<ScrollView>(null);
  const header = useRef<View>(null);
  const content = useRef<View>(null);
  const sections = useRef(new Map<string, View | null>());
  // On the way to a pressed section the mark is there already.
  const arrival = useRef(0);

  const topOf = (key: string) =>
    (content.current?.offsetTop ?? 0) + (sections.current.get(key)?.offsetTop ?? 0);

  return {
    scrollView,
    header,
    content,
    section: (key: string) => (view: View | null) => {
      sections.current.set(key, view);
    },

    onScrollBeginDrag() {
      arrival.current = 0;
    },
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      if (Date.now() < arrival.current) return;
      const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
      const middle = contentOffset.y + layoutMeasurement.height / 2;
      // The last section is short: its top never comes up to the middle.
      const isAtEnd = contentOffset.y + layoutMeasurement.height >= contentSize.height - 1;
      const key = isAtEnd ? keys.at(-1) : keys.findLast((candidate) => topOf(candidate) < middle);
      if (key) highlight(key);
    },

    press(key: string) {
      arrival.current = Date.now() + LONGEST_WAY_MS;
      highlight(key);
      scrollView.current?.scrollTo({
        y: topOf(key) - (header.current?.offsetHeight ?? 0),
        animated: true,
      });
    },
  };
}
