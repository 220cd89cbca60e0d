import { type ReactNode, useEffect, useRef, useState } from 'react';
import {
  Image,
  type ImageSourcePropType,
  type LayoutChangeEvent,
  ScrollView,
  StyleSheet,
  Text,
  View,
} from 'react-native';
import { DebouncedTouchable } from '../components/form/DebouncedTouchable';
import { IconFont, type IconFontProps } from '../components/icons/IconFont';
import { ScreenScale } from '../components/theme/ScreenScale';
import { useTheme } from '../components/theme/ThemeKit';
import { HEADER_HEIGHT } from '../duo/NavigationHeader';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import { useDuoDisplay } from '../duo/useDuoDisplay';
import { VxTabBarItem } from './VxTabBarItem';

/** Between the actions and the edge, and the titles. */
const ACTIONS_MARGIN = 10;

/** An action of a tab: an element of its own, or an icon or word to press. */
export interface NavAction {
  key?: string;
  element?: ReactNode;
  onPress?: () => void;
  icon?: ImageSourcePropType;
  iconConfig?: IconFontProps;
  title?: string;
  /** What an icon is for. */
  label?: string;
  disabled?: boolean;
}

export interface VxTabBarOptions {
  /** Dark text on the plain background; otherwise light text on the shop's colour. */
  contentStyle?: 'dark-content' | 'light-content';
  /** On a wide window the titles share all the room beside the back arrow. No tab has actions then. */
  isSpread?: boolean;
}

interface Props extends VxTabBarOptions {
  tabs: { key: string; title: string }[];
  activeIndex: number;
  onSelect: (index: number) => void;
  leftNavActions?: NavAction[];
  rightNavActions?: NavAction[];
}

/** A screen's header with the titles of its pages; more than fit are scrolled. */
export function VxNavTabBar(props: Props) {
  const { tabs, activeIndex, onSelect, leftNavActions, rightNavActions, contentStyle } = props;
  const { colors } = useTheme();
  const isFlowing = useDuoDisplay().isInner && props.isSpread;
  const isDark = contentStyle === 'dark-content';
  const color = isDark ? colors.qk_primaryInfoColor : colors.qk_depthBgInfoColor;
  const bar = useRef<ScrollView>(null);
  const items = useRef<(View | null)[]>([]);
  const [actionsWidth, setActionsWidth] = useState(0);
  const right = rightNavActions?.length
    ? Math.max(actionsWidth + ACTIONS_MARGIN, HEADER_HEIGHT)
    : HEADER_HEIGHT;

  useEffect(() => {
    bar.current?.scrollTo({ x: (items.current[activeIndex]?.offsetLeft ?? 0) - HEADER_HEIGHT });
  }, [activeIndex]);

  const titles = tabs.map(({ key, title }, index) => {
    const isFocused = index === activeIndex;
    return (
      <VxTabBarItem
        key={key}
        label={title}
        isFocused={isFocused}
        labelContainerStyle={isFlowing && styles.share}
        labelStyle={isFlowing && styles.shareText}
        isUnderlined={isFlowing && isFocused}
        activeColor={color}
        inactiveColor={isDark ? colors.qk_tertiaryInfoColor : undefined}
        ref={(item) => {
          items.current[index] = item;
        }}
        onPress={() => onSelect(index)}
      />
    );
  });

  return (
    <NavigationHeaderWithRoute
      duoTitleFlow={isFlowing}
      duoTitleActionGap={ACTIONS_MARGIN}
      themeStyle={isDark ? 'default' : 'light-content'}
      backgroundColor={isDark ? undefined : colors.chromeColor}
      hideBottomLine={!isDark}
      navigationTitleItem={
        isFlowing ? (
          <View style={styles.shares} role="tablist">
            {titles}
          </View>
        ) : (
          <View style={[styles.middle, { paddingRight: right }]} pointerEvents="box-none">
            {/* Keeps the titles in the middle of the screen for as long as they have the room. */}
            <View style={[styles.balance, { width: right - HEADER_HEIGHT }]} />
            <ScrollView
              ref={bar}
              horizontal
              showsHorizontalScrollIndicator={false}
              role="tablist"
              style={styles.tabs}
            >
              {titles}
            </ScrollView>
          </View>
        )
      }
      navigationLeftItem={leftNavActions?.length ? actions(leftNavActions, color) : undefined}
      navigationRightItem={
        rightNavActions?.length
          ? actions(rightNavActions, color, ({ nativeEvent }) =>
              setActionsWidth(nativeEvent.layout.width),
            )
          : undefined
      }
    />
  );
}

function actions(list: NavAction[], color: string, onLayout?: (event: LayoutChangeEvent) => void) {
  return (
    <View style={styles.actions} onLayout={onLayout}>
      {list.map((action, index) => (
        <Action key={action.key ?? index} action={action} color={color} />
      ))}
    </View>
  );
}

function Action({ action, color }: { action: NavAction; color: string }) {
  const { element, onPress, icon, iconConfig, title, label = title } = action;
  if (element) return element;
  const isDisabled = action.disabled || !onPress;
  return (
    <DebouncedTouchable
      accessibilityRole="button"
      accessibilityLabel={label ?? iconConfig?.name}
      style={[styles.action, isDisabled && styles.disabled]}
      disabled={isDisabled}
      onPress={onPress}
    >
      {icon && <Image source={icon} style={styles.icon} />}
      {iconConfig && <IconFont size={20} color={color} {...iconConfig} />}
      {title && <Text style={[styles.title, { color }]}>{title}</Text>}
    </DebouncedTouchable>
  );
}

const styles = StyleSheet.create({
  middle: {
    flex: 1,
    flexDirection: 'row',
    justifyContent: 'center',
    paddingLeft: HEADER_HEIGHT,
  },
  shares: { flex: 1, flexDirection: 'row', height: HEADER_HEIGHT },
  share: { flex: 1, alignItems: 'center' },
  shareText: { fontSize: ScreenScale.fontSize(16), lineHeight: 18, textAlign: 'center' },
  balance: { flexShrink: 1000 },
  tabs: { flexGrow: 0, height: HEADER_HEIGHT },
  // Each is as wide as a finger: the last icon stands where a narrow one would.
  actions: { flexDirection: 'row', alignItems: 'center', marginRight: -10 },
  action: {
    minWidth: 44,
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    paddingHorizontal: 6,
  },
  disabled: { opacity: 0.45 },
  icon: { width: 20, height: 20 },
  title: { fontSize: ScreenScale.fontSize(15) },
});
