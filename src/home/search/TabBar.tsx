import { useEffect, useRef, useState } from 'react';
import {
  Animated,
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { animatesNatively } from '../../platform/animatesNatively';

interface Props {
  items: { key: string; title: string }[];
  activeKey: string;
  jumpTo: (key: string) => void;
  /** The least width of a tab. */
  itemWidth?: number;
  style?: StyleProp<ViewStyle>;
  itemActiveTextStyle?: StyleProp<TextStyle>;
  sliderStyle?: StyleProp<ViewStyle>;
}

const SLIDER_WIDTH = 28;

/** The titles of pages; they share the width, or scroll when they need more. */
export function TabBar(props: Props) {
  const { items, activeKey, jumpTo, itemWidth = 60, itemActiveTextStyle } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [barWidth, setBarWidth] = useState(0);
  const row = useRef<ScrollView>(null);
  const minWidth = Math.max(barWidth / items.length, itemWidth);
  const tabs = useRef(new Map<string, View | null>());
  const [center, setCenter] = useState(minWidth / 2);
  const sliderLeft = center - SLIDER_WIDTH / 2;
  const slider = useRef(new Animated.Value(sliderLeft)).current;

  const findActive = () => {
    const tab = tabs.current.get(activeKey);
    if (tab) setCenter(tab.offsetLeft + tab.offsetWidth / 2);
  };
  useEffect(findActive);

  useEffect(() => {
    if (!barWidth) return;
    Animated.timing(slider, {
      toValue: sliderLeft,
      duration: 200,
      useNativeDriver: animatesNatively,
    }).start();
    row.current?.scrollTo({ x: center - barWidth / 2 });
  }, [slider, sliderLeft, center, barWidth]);

  return (
    <View
      style={[styles.bar, props.style]}
      onLayout={({ nativeEvent }) => setBarWidth(nativeEvent.layout.width)}
    >
      <ScrollView
        ref={row}
        horizontal
        role="tablist"
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
      >
        {items.map(({ key, title }) => (
          <TouchableOpacity
            key={key}
            role="tab"
            aria-selected={key === activeKey}
            style={[styles.tab, { minWidth }]}
            ref={(tab) => {
              tabs.current.set(key, tab);
            }}
            // Each moves those behind it, which browsers don't tell them.
            onLayout={findActive}
            onPress={() => jumpTo(key)}
          >
            <Text
              numberOfLines={1}
              style={[styles.text, key === activeKey && [styles.activeText, itemActiveTextStyle]]}
            >
              {title}
            </Text>
          </TouchableOpacity>
        ))}
        {barWidth > 0 && (
          <Animated.View
            style={[styles.slider, props.sliderStyle, { transform: [{ translateX: slider }] }]}
          />
        )}
      </ScrollView>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: { height: 44 },
    tab: { height: 44, paddingHorizontal: 6, alignItems: 'center', justifyContent: 'center' },
    text: { ...text.name, color: colors.qk_secondaryInfoColor },
    activeText: { color: colors.qk_primaryColor },
    slider: {
      position: 'absolute',
      left: 0,
      bottom: 0,
      width: SLIDER_WIDTH,
      height: 3,
      borderRadius: 1.5,
      backgroundColor: colors.qk_primaryColor,
    },
  });
}
