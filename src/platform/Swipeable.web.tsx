import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { PushedRow } from './PushedRow.web';
import type { SwipeableProps } from './SwipeableProps';

/**
 * The library's row has nine elements, two gestures and three animated styles, also while nobody
 * touches it, which long lists feel. This one has two elements until it is pressed.
 */
export function Swipeable(props: SwipeableProps) {
  const { ref, left, right, isOpen, children } = props;
  const [uncovered, setUncovered] = useState<'left' | 'right'>();
  const moving = useRef<View & HTMLElement>(null);
  const latest = useRef(props);
  latest.current = props;
  const pushed = useRef<PushedRow>(undefined);
  useImperativeHandle(ref, () => ({ close: () => pushed.current?.close() }));
  useEffect(() => () => pushed.current?.stop(), []);

  function place(x: number) {
    if (moving.current) moving.current.style.transform = x ? `translateX(${x}px)` : '';
    setUncovered(x ? (x > 0 ? 'left' : 'right') : undefined);
  }

  const closing = isOpen && { onClick: () => pushed.current?.close() };
  return (
    <View
      style={styles.frame}
      onPointerDown={({ nativeEvent }) => {
        pushed.current ??= new PushedRow(() => latest.current, place);
        pushed.current.take(nativeEvent as unknown as PointerEvent);
      }}
    >
      {uncovered && (
        <View style={[styles.actions, uncovered === 'right' && styles.atRight]}>
          {uncovered === 'right' ? right : left}
        </View>
      )}
      <View ref={moving} pointerEvents={isOpen ? 'box-only' : 'auto'} {...closing}>
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {
    overflow: 'hidden',
    userSelect: 'none',
    touchAction: 'pan-y',
    // A row that another one moves is neither laid out nor painted again.
    contain: 'content',
  } as ViewStyle,
  actions: { position: 'absolute', inset: 0, flexDirection: 'row', overflow: 'hidden' },
  atRight: { flexDirection: 'row-reverse' },
});
