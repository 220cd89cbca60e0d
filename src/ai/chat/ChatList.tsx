import { type ReactNode, useEffect, useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';

interface Props {
  /** The oldest message: another one means that earlier ones came above. */
  firstKey?: string;
  /** What the user has said last: he wants to see what comes of it. */
  ownKey?: string;
  children: ReactNode;
}

const NEAR_END = 80;

/** Stays at the end while a talk grows, unless the user reads further up. */
export function ChatList({ firstKey, ownKey, children }: Props) {
  const list = useRef<ScrollView>(null);
  const place = useRef({ isAtEnd: true, offset: 0, height: 0, firstKey });

  // biome-ignore lint/correctness/useExhaustiveDependencies: it is about the new key
  useEffect(() => {
    place.current.isAtEnd = true;
    list.current?.scrollToEnd({ animated: false });
  }, [ownKey]);

  function handleSize(height: number) {
    const before = place.current;
    const hasEarlier = before.firstKey !== undefined && before.firstKey !== firstKey;
    place.current = { ...before, height, firstKey };
    if (before.isAtEnd) list.current?.scrollToEnd({ animated: false });
    else if (hasEarlier) {
      list.current?.scrollTo({ y: before.offset + height - before.height, animated: false });
    }
  }

  return (
    <ScrollView
      ref={list}
      style={styles.list}
      contentContainerStyle={styles.content}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={32}
      onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) => {
        const offset = contentOffset.y;
        const rest = contentSize.height - offset - layoutMeasurement.height;
        const before = place.current;
        // A list that has grown is further from its end without anybody having moved it.
        const isAtEnd = rest < NEAR_END || (before.isAtEnd && offset >= before.offset);
        place.current = { ...before, offset, isAtEnd };
      }}
      onLayout={() => place.current.isAtEnd && list.current?.scrollToEnd({ animated: false })}
      onContentSizeChange={(_width, height) => handleSize(height)}
    >
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: {
    flexGrow: 1,
    gap: 18,
    width: '100%',
    maxWidth: 792,
    alignSelf: 'center',
    paddingHorizontal: 16,
    paddingVertical: 16,
  },
});
