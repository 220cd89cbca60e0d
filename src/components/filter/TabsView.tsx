import { useCallback, useEffect, useRef } from 'react';
import {
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { IconFont } from '../icons/IconFont';
import type { IconName } from '../icons/IconFontSet';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Tab {
  key: string | number;
  item: { title: string };
  icon?: IconName;
  iconSize?: number;
}

interface Props<Item extends Tab> {
  items: readonly Item[];
  activeItemIndex: number;
  onTabItemClick?: (index: number, item: Item) => void;
  tabContainerStyle?: StyleProp<ViewStyle>;
  tabItemStyle?: StyleProp<ViewStyle>;
  tabItemTextStyle?: StyleProp<TextStyle>;
  activeTextStyle?: StyleProp<TextStyle>;
  underlineStyle?: StyleProp<ViewStyle>;
}

/** A row of tabs, spread over the width; more than fit are scrolled. */
export function TabsView<Item extends Tab>(props: Props<Item>) {
  const { items, activeItemIndex, onTabItemClick } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const scroll = useRef<ScrollView>(null);
  const bar = useRef<View>(null);
  const tabs = useRef<(View | null)[]>([]);

  const showTab = useCallback((index: number) => {
    const tab = tabs.current[index];
    if (!tab || !bar.current) return;
    const x = tab.offsetLeft + (tab.offsetWidth - bar.current.offsetWidth) / 2;
    scroll.current?.scrollTo({ x: Math.max(0, x), animated: false });
  }, []);
  useEffect(() => showTab(activeItemIndex), [showTab, activeItemIndex]);

  return (
    <View
      ref={bar}
      style={[styles.bar, props.tabContainerStyle]}
      onLayout={() => showTab(activeItemIndex)}
    >
      <ScrollView
        ref={scroll}
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.tabs}
        keyboardShouldPersistTaps="handled"
        accessibilityRole="tablist"
      >
        {items.map((item, index) => {
          const isActive = index === activeItemIndex;
          return (
            <TouchableOpacity
              key={item.key}
              ref={(tab) => {
                tabs.current[index] = tab;
              }}
              // Each moves those behind it, which browsers don't tell them.
              onLayout={() => showTab(activeItemIndex)}
              style={[styles.tab, props.tabItemStyle]}
              accessibilityRole="tab"
              aria-selected={isActive}
              onPress={() => onTabItemClick?.(index, item)}
            >
              {item.icon ? (
                <IconFont
                  name={item.icon}
                  size={item.iconSize}
                  color={isActive ? colors.qk_primaryColor : colors.qk_primaryInfoColor}
                />
              ) : null}
              <Text
                numberOfLines={1}
                style={[
                  styles.text,
                  props.tabItemTextStyle,
                  isActive && [styles.activeText, props.activeTextStyle],
                ]}
              >
                {item.item.title}
              </Text>
              {isActive ? <View style={[styles.underline, props.underlineStyle]} /> : null}
            </TouchableOpacity>
          );
        })}
      </ScrollView>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: { height: 44, backgroundColor: colors.qk_secondaryBackgroundColor },
    tabs: { flexGrow: 1, justifyContent: 'space-around' },
    tab: {
      height: 44,
      minWidth: 44,
      paddingHorizontal: 8,
      flexDirection: 'row',
      gap: 4,
      alignItems: 'center',
      justifyContent: 'center',
    },
    text: text.value,
    activeText: { color: colors.qk_primaryColor, fontWeight: '500' },
    underline: {
      position: 'absolute',
      bottom: 0,
      width: 44,
      height: 3,
      borderRadius: 1.5,
      backgroundColor: colors.qk_primaryColor,
    },
  });
}
