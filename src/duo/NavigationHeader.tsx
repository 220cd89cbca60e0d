import { NavigationContext } from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import {
  cloneElement,
  isValidElement,
  type ReactElement,
  type ReactNode,
  useContext,
  useRef,
  useState,
} from 'react';
import {
  type LayoutChangeEvent,
  StatusBar,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../components/form/DebouncedTouchable';
import { afterEditing, savePress, unlessRefused } from '../components/form/endEditing';
import { Touchable } from '../components/form/Touchable';
import { IconFont } from '../components/icons/IconFont';
import { ScreenScale } from '../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { t } from '../core/texts/i18n';
import { FittingText } from '../platform/FittingText';
import { focusedInput } from '../platform/focusedInput';
import { MenuTitle, type MenuTitleProps } from './MenuTitle';
import type { NavigationHeaderProps } from './NavigationHeaderProps';
import { pressBackForLong } from './pressBackForLong';
import { RailCell } from './RailCell';
import { useDuoPageActions } from './railActions';
import { shouldMoveDuoHeaderActions, useDuoDisplay } from './useDuoDisplay';

export const HEADER_HEIGHT = 44;
const DOUBLE_TAP_MS = 500;
const KEYBOARD_CLOSES_MS = 200;
const LEAST_TITLE_WIDTH = 96;
const HINT_WIDTH = 35;
const MENU_ARROW_WIDTH = 18;
const LEAST_SCALE = 0.75;

/** Chinese and Japanese signs are as wide as they are high, other letters somewhat more than half. */
const widthOf = (text: string, fontSize: number) =>
  Array.from(text).reduce((sum, sign) => sum + (sign > '\u2e80' ? 1 : 0.6) * fontSize, 0);

const isMenuTitle = (item: ReactNode): item is ReactElement<MenuTitleProps> =>
  isValidElement(item) && item.type === MenuTitle;

function roomFor(
  { navigationTitleItem: item, showHintIcon }: NavigationHeaderProps,
  fontSize: number,
) {
  if (isMenuTitle(item)) return widthOf(item.props.title, fontSize) + MENU_ARROW_WIDTH;
  if (typeof item !== 'string') return LEAST_TITLE_WIDTH;
  return widthOf(item, fontSize) + (showHintIcon ? HINT_WIDTH : 0);
}

const hitSlop = { top: 10, bottom: 10, left: 10, right: 10 };

/** The bar at the top of a screen. It covers the status bar, so screens leave no room for that. */
export function NavigationHeader(props: NavigationHeaderProps) {
  const { navigationRightItems = [], hideBottomLine, style } = props;
  const page = useContext(NavigationContext);
  const display = useDuoDisplay();
  const renderOwn = props.renderDuoNavigationRightItem;
  const isInRail = props.duoRail && renderOwn && shouldMoveDuoHeaderActions(display);
  const navigationRightItem =
    renderOwn?.({ placement: isInRail ? 'rail' : 'header' }) ?? props.navigationRightItem;
  const hasHintInRail =
    isInRail && props.showHintIcon && !isValidElement(props.navigationTitleItem);
  useDuoPageActions(
    isInRail ? props.duoOwnerId : undefined,
    <NavigationContext value={page}>
      {navigationRightItem}
      {hasHintInRail && (
        <RailCell icon="ic_tips" title={t('explanation')} onPress={() => props.hintIconClick?.()} />
      )}
    </NavigationContext>,
  );
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { top } = useSafeAreaInsets();
  const [sideWidths, setSideWidths] = useState({ left: 0, right: 0, all: 0 });

  const backgroundColor = props.backgroundColor ?? theme.colors.qk_secondaryBackgroundColor;
  const isGradient = typeof backgroundColor === 'object';
  const isLight = props.themeStyle === 'light-content' && !theme.isDark;
  const isStatusBarLight =
    theme.isDark || (props.statusBarStyle ?? props.themeStyle) === 'light-content';
  const measure = (side: keyof typeof sideWidths) => (event: LayoutChangeEvent) => {
    const { width } = event.nativeEvent.layout;
    setSideWidths((known) => (known[side] === width ? known : { ...known, [side]: width }));
  };
  const { left, right, all } = sideWidths;
  const widest = Math.max(left, right);
  const { fontSize = 17 } = styles.titleItemText;
  const titleWidth = roomFor(props, fontSize);
  // A title that has no room in the middle begins at the arrow, and gets smaller before it is cut.
  const isCentred = !all || all - 2 * widest >= titleWidth;
  const scale = Math.min(1, (all - left - right) / titleWidth);
  const between = { paddingLeft: left, paddingRight: right };
  const place = isCentred
    ? { between, room: { paddingHorizontal: widest }, lines: 1 }
    : {
        between,
        room: { ...between, justifyContent: 'flex-start' as const },
        text: { fontSize: Math.floor(fontSize * Math.max(LEAST_SCALE, scale)) },
        lines: scale < LEAST_SCALE ? 2 : 1,
      };
  const hasRightItem = hasContent(navigationRightItem) || navigationRightItems.length > 0;
  const isFlowing =
    props.duoTitleFlow &&
    display.isInner &&
    isValidElement(props.navigationTitleItem) &&
    !hasRightItem;
  const title = (
    <Title
      {...props}
      showHintIcon={props.showHintIcon && !hasHintInRail}
      isLight={isLight}
      isFlowing={isFlowing}
      place={place}
    />
  );

  // The last input changes the page, and with it what a press does.
  const latest = useRef(props);
  latest.current = props;
  async function pressRight(action: (current: NavigationHeaderProps) => void) {
    // What was typed last reaches the screen when its field loses the focus.
    while (props.shouldCheckKeyboardFocus && focusedInput.blur()) {
      await new Promise((resolve) => setTimeout(resolve, KEYBOARD_CLOSES_MS));
      if (latest.current.navigation?.isFocused?.() === false) return;
    }
    afterEditing(() => unlessRefused(() => action(latest.current)));
  }

  function renderItem(item: ReactNode, isRight: boolean) {
    if (isValidElement(item)) return item;
    const plain = isRight ? styles.rightItemText : styles.itemText;
    const text = isLight ? styles.lightContentItemText : plain;
    return (
      <FittingText
        numberOfLines={hasSpace(item) ? 2 : 1}
        style={[text, props.itemTextStyle, isRight && props.rightTitleStyle]}
      >
        {item}
      </FittingText>
    );
  }

  const rightItems = (
    <>
      {hasContent(navigationRightItem) && (
        <RightItem
          onPress={
            props.onRightClickHandler &&
            (() => pressRight(({ onRightClickHandler }) => onRightClickHandler?.()))
          }
        >
          {renderItem(navigationRightItem, true)}
        </RightItem>
      )}
      {navigationRightItems.map((item, index) => (
        <RightItem
          // biome-ignore lint/suspicious/noArrayIndexKey: the place is what the handler gets
          key={index}
          hasTwoLines={hasSpace(item)}
          onPress={() =>
            pressRight(({ onRightItemsClickHandler }) => onRightItemsClickHandler?.(index))
          }
        >
          {renderItem(item, true)}
        </RightItem>
      ))}
    </>
  );

  return (
    <View
      style={[
        styles.containerWrap,
        { paddingTop: top },
        !isGradient && { backgroundColor },
        hideBottomLine && styles.noLine,
        style,
      ]}
    >
      <StatusBar barStyle={isStatusBarLight ? 'light-content' : 'dark-content'} />
      {isGradient && <LinearGradient {...backgroundColor} style={StyleSheet.absoluteFill} />}
      <View style={styles.contentWrap} onLayout={measure('all')}>
        {!isFlowing && title}
        <View style={styles.items} onLayout={measure('left')}>
          <LeftItem {...props} isLight={isLight}>
            {renderItem(props.navigationLeftItem, false)}
          </LeftItem>
          {props.besideLeftItem}
        </View>
        {isFlowing && title}
        <View style={[styles.items, styles.rightItems]} onLayout={measure('right')}>
          {isInRail ? null : rightItems}
        </View>
      </View>
    </View>
  );
}

function hasContent(item: ReactNode) {
  return item !== undefined && item !== null && item !== false && item !== '';
}

const hasSpace = (item: ReactNode) => typeof item === 'string' && item.includes(' ');

interface TitleProps extends NavigationHeaderProps {
  isLight: boolean;
  isFlowing?: boolean;
  place: { between: ViewStyle; room: ViewStyle; text?: TextStyle; lines: number };
}

function Title({ isLight, isFlowing, place, ...props }: TitleProps) {
  const { navigationTitleItem, titleItemTextStyle, themeStyle, showHintIcon, hintIconClick } =
    props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  if (isMenuTitle(navigationTitleItem)) {
    return (
      <View style={[styles.titleItemWrap, place.room]} pointerEvents="box-none">
        {cloneElement(navigationTitleItem, { textStyle: place.text })}
      </View>
    );
  }
  if (isValidElement(navigationTitleItem)) {
    const flow = [styles.titleFlow, { marginRight: props.duoTitleActionGap }];
    return (
      <View
        style={[styles.titleItemWrap, isFlowing && flow, props.isTitleWide && place.between]}
        pointerEvents="box-none"
      >
        {navigationTitleItem}
      </View>
    );
  }
  return (
    <View style={[styles.titleItemWrap, place.room]} pointerEvents="box-none">
      <FittingText
        role="heading"
        numberOfLines={place.lines}
        style={[
          isLight ? styles.lightContentTitleItemText : styles.titleItemText,
          titleItemTextStyle,
          place.text,
        ]}
      >
        {navigationTitleItem}
      </FittingText>
      {showHintIcon && (
        <Touchable
          style={styles.hint}
          hitSlop={hitSlop}
          accessibilityRole="button"
          accessibilityLabel={t('explanation')}
          onPress={hintIconClick}
        >
          <IconFont
            name="ic_tips"
            size={15}
            color={
              themeStyle === 'light-content'
                ? colors.qk_depthBgInfoColor
                : colors.qk_tertiaryInfoColor
            }
          />
        </Touchable>
      )}
    </View>
  );
}

interface LeftItemProps extends NavigationHeaderProps {
  isLight: boolean;
  children: ReactNode;
}

function LeftItem({ isLight, children, ...props }: LeftItemProps) {
  const { navigation, navigationLeftItem, onLeftClickHandler } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  // Once another page lies above, or stands beside it, the lowest one would be told that it can go back.
  const [isLowest] = useState(
    () => navigation?.getState?.()?.index === 0 && navigation.canGoBack?.() === false,
  );
  const isBack = !navigationLeftItem && !onLeftClickHandler;
  const hasWayBack = !isLowest && navigation?.canGoBack?.() !== false;
  if (navigationLeftItem === null || (isBack && !hasWayBack)) return null;

  function handlePress() {
    if (navigation?.isFocused?.() === false) return;
    if (onLeftClickHandler) onLeftClickHandler();
    else navigation?.goBack();
  }

  return (
    <DebouncedTouchable
      style={styles.leftItemWrap}
      timeout={DOUBLE_TAP_MS}
      accessibilityRole="button"
      accessibilityLabel={navigationLeftItem ? undefined : t('back')}
      onPress={handlePress}
      onLongPress={() => pressBackForLong(props)}
    >
      {navigationLeftItem ? (
        children
      ) : (
        <IconFont
          name="ic_back"
          size={20}
          color={isLight ? theme.colors.qk_depthBgInfoColor : theme.colors.qk_primaryInfoColor}
        />
      )}
    </DebouncedTouchable>
  );
}

interface RightItemProps {
  onPress?: () => void;
  /** Where there isn't enough room, it gives way first. */
  hasTwoLines?: boolean;
  children: ReactNode;
}

function RightItem({ onPress, hasTwoLines, children }: RightItemProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!onPress) return <View style={styles.rightItemWrap}>{children}</View>;
  return (
    <DebouncedTouchable
      style={[styles.rightItemWrap, hasTwoLines && styles.twoLines]}
      accessibilityRole="button"
      {...savePress}
      onPress={onPress}
    >
      {children}
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const { pageTitle } = texts(theme);
  const itemText = {
    fontSize: ScreenScale.fontSize(15),
    textAlign: 'center',
    paddingLeft: 2,
  } as const;
  return StyleSheet.create({
    containerWrap: {
      width: '100%',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
    noLine: { borderBottomWidth: 0 },
    contentWrap: {
      height: HEADER_HEIGHT,
      width: '100%',
      flexDirection: 'row',
      justifyContent: 'space-between',
      alignItems: 'center',
    },
    titleItemWrap: {
      position: 'absolute',
      width: '100%',
      flexDirection: 'row',
      justifyContent: 'center',
      alignItems: 'center',
    },
    titleFlow: { position: 'relative', width: 'auto', minWidth: 0, flex: 1 },
    leftItemWrap: {
      minWidth: HEADER_HEIGHT,
      height: HEADER_HEIGHT,
      justifyContent: 'center',
      paddingLeft: 12,
      paddingRight: 10,
    },
    items: { flexDirection: 'row', alignItems: 'center' },
    // A title that begins at the back arrow ends before them.
    rightItems: { flexShrink: 1, paddingLeft: 8 },
    twoLines: { flexShrink: 100 },
    rightItemWrap: {
      flexShrink: 1,
      minWidth: HEADER_HEIGHT,
      height: HEADER_HEIGHT,
      alignItems: 'flex-end',
      justifyContent: 'center',
      paddingRight: 12,
    },
    titleItemText: { ...pageTitle, flexShrink: 1 },
    lightContentTitleItemText: { ...pageTitle, flexShrink: 1, color: colors.qk_depthBgInfoColor },
    itemText: { ...itemText, color: colors.qk_primaryInfoColor },
    rightItemText: { ...itemText, color: colors.qk_primaryColor },
    lightContentItemText: { ...itemText, color: colors.qk_depthBgInfoColor },
    hint: { padding: 10 },
  });
}
