import type { ReactNode } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

const DURATION_MS = 500;

/** Opens to the height of its content and closes again. */
export function AccordionItem(props: { children: ReactNode; isExpanded: boolean }) {
  const { children, isExpanded } = props;
  const contentHeight = useSharedValue(0);
  const animated = useAnimatedStyle(() => {
    const height = isExpanded ? contentHeight.value : 0;
    return { height: withTiming(height, { duration: DURATION_MS }) };
  }, [isExpanded]);

  function measure({ nativeEvent }: LayoutChangeEvent) {
    contentHeight.value = nativeEvent.layout.height;
  }

  return (
    <Animated.View style={[styles.container, animated]}>
      <View style={styles.content} onLayout={measure}>
        {children}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  container: { overflow: 'hidden' },
  content: { position: 'absolute', width: '100%', alignItems: 'center' },
});
