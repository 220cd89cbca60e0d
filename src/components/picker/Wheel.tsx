import { memo, useEffect, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
} from 'react-native';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';

interface Props<T> {
  options: readonly { value: T; label: string }[];
  value: T;
  /** Called when the wheel has come to rest on another option. */
  onChange: (value: T) => void;
  itemStyle?: StyleProp<TextStyle>;
  testID?: string;
}

const ITEM_HEIGHT = 40;
const VISIBLE_ITEMS = 5;
const REST_MS = 100;

/** A column that is turned to the wanted option. */
export function Wheel<T extends string | number>(props: Props<T>) {
  const { options, value, onChange, itemStyle, testID } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const scrollView = useRef<ScrollView>(null);
  const isDrawn = useRef(false);
  const restTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const chosen = Math.max(
    0,
    options.findIndex((option) => option.value === value),
  );
  const [middle, setMiddle] = useState(chosen);
  /** An option that can't be chosen leaves the value as it was, and the wheel turns back. */
  const [turns, setTurns] = useState(0);
  // Another wheel may come to rest while this one still turns.
  const latest = useRef({ chosen, onChange });
  latest.current = { chosen, onChange };

  function turnTo(index: number, animated: boolean) {
    scrollView.current?.scrollTo({ y: index * ITEM_HEIGHT, animated });
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new list can move the same option
  useEffect(() => {
    turnTo(chosen, isDrawn.current);
  }, [chosen, options.length, turns]);
  useEffect(() => () => clearTimeout(restTimer.current), []);

  function handleScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    // A browser tells the last turn of a wheel that is gone, and that it stands at its beginning.
    if (!scrollView.current) return;
    const offset = nativeEvent.contentOffset.y;
    const index = Math.min(Math.max(Math.round(offset / ITEM_HEIGHT), 0), options.length - 1);
    setMiddle(index);
    // Browsers don't tell when a scroll has ended.
    clearTimeout(restTimer.current);
    restTimer.current = setTimeout(() => {
      if (Math.abs(offset - index * ITEM_HEIGHT) > 1) turnTo(index, true);
      else if (index !== latest.current.chosen) {
        latest.current.onChange(options[index].value);
        setTurns((count) => count + 1);
      }
    }, REST_MS);
  }

  return (
    <View style={styles.wheel} testID={testID} role="radiogroup">
      <View style={styles.band} />
      <ScrollView
        ref={scrollView}
        contentOffset={{ x: 0, y: chosen * ITEM_HEIGHT }}
        contentContainerStyle={styles.content}
        showsVerticalScrollIndicator={false}
        snapToInterval={ITEM_HEIGHT}
        decelerationRate="fast"
        scrollEventThrottle={16}
        nestedScrollEnabled
        onScroll={handleScroll}
        onLayout={() => {
          isDrawn.current = true;
          turnTo(chosen, false);
        }}
      >
        {options.map((option, index) => (
          <Item
            key={option.value}
            label={option.label}
            distance={Math.min(Math.abs(index - middle), 3)}
            isChosen={index === chosen}
            style={itemStyle}
            onPress={() => latest.current.onChange(option.value)}
          />
        ))}
      </ScrollView>
    </View>
  );
}

interface ItemProps {
  label: string;
  /** How many places away from the middle. */
  distance: number;
  isChosen: boolean;
  style?: StyleProp<TextStyle>;
  onPress: () => void;
}

const opacities = [1, 0.55, 0.3, 0.3];

const Item = memo(
  function Item({ label, distance, isChosen, style, onPress }: ItemProps) {
    const styles = withPropsStyles(useTheme(), getStyles);
    return (
      <Text
        role="radio"
        aria-checked={isChosen}
        onPress={onPress}
        numberOfLines={1}
        style={[
          styles.item,
          style,
          distance === 0 && styles.middle,
          { opacity: opacities[distance] },
        ]}
      >
        {label}
      </Text>
    );
  },
  (before, after) =>
    before.label === after.label &&
    before.distance === after.distance &&
    before.isChosen === after.isChosen,
);

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    wheel: { flex: 1, height: ITEM_HEIGHT * VISIBLE_ITEMS },
    band: {
      position: 'absolute',
      top: ITEM_HEIGHT * 2,
      left: 0,
      right: 0,
      height: ITEM_HEIGHT,
      borderRadius: 8,
      backgroundColor: colors.qk_tertiarySeparatorColor,
    },
    content: { paddingVertical: ITEM_HEIGHT * 2 },
    item: {
      height: ITEM_HEIGHT,
      lineHeight: ITEM_HEIGHT,
      textAlign: 'center',
      fontSize: ScreenScale.fontSize(17),
      fontVariant: ['tabular-nums'],
      color: colors.qk_secondaryInfoColor,
    },
    middle: { color: colors.qk_primaryInfoColor, fontWeight: '600' },
  });
}
