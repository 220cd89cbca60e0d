import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { getDuoHomeTabScrollLayout } from './duoTabBarLayout';

interface Props {
  items: { key: string; title: string }[];
  activeKey: string;
  jumpTo: (key: string) => void;
  height?: number;
}

/** The pages' titles in large letters, for a home screen that shares the window with other panes. */
export function DuoTabStrip({ items, activeKey, jumpTo, height }: Props) {
  const [width, setWidth] = useState(0);
  const strip = useRef<ScrollView>(null);
  const index = items.findIndex(({ key }) => key === activeKey);
  const { itemWidth, offset } = getDuoHomeTabScrollLayout(width, items.length, index);

  useEffect(() => {
    strip.current?.scrollTo({ x: offset });
  }, [offset]);

  return (
    <ScrollView
      ref={strip}
      horizontal
      role="tablist"
      showsHorizontalScrollIndicator={false}
      style={{ height, flexGrow: 0 }}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
    >
      {items.map(({ key, title }) => {
        const isActive = key === activeKey;
        return (
          <TouchableOpacity
            key={key}
            role="tab"
            aria-selected={isActive}
            style={[styles.tab, { width: itemWidth }]}
            onPress={() => jumpTo(key)}
          >
            <Text numberOfLines={1} style={[styles.title, isActive && styles.activeTitle]}>
              {title}
            </Text>
            {isActive && <View style={styles.bar} />}
          </TouchableOpacity>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  tab: { alignItems: 'center', justifyContent: 'center' },
  title: { fontSize: ScreenScale.fontSize(17), color: '#FFFFFFCC' },
  activeTitle: { fontSize: ScreenScale.fontSize(20), fontWeight: '600', color: '#FFFFFF' },
  bar: {
    position: 'absolute',
    bottom: 0,
    width: 24,
    height: 3,
    borderRadius: 1.5,
    backgroundColor: '#FFFFFF',
  },
});
