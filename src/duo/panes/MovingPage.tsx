import { type ReactNode, useEffect, useRef, useState } from 'react';
import {
  Animated,
  Easing,
  PanResponder,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { animatesNatively } from '../../platform/animatesNatively';
import { device } from '../../platform/device';
import { stillness } from '../../platform/stillness';
import { MOTION_MS } from './usePaneMotion';

interface Props {
  motion?: 'arriving' | 'leaving';
  /** Shows what lies beneath, which must stay where it is. */
  isTransparent: boolean;
  width: number;
  /** Given where a finger may push the page aside. */
  swipe?: PageSwipe;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

export interface PageSwipe {
  /** The page's left edge in the window. */
  left: number;
  onStart(): void;
  /** Says whether the page has closed. It may have a question first. */
  close(): boolean;
  /** The page is back in its place. */
  onCancel(): void;
}

const SWIPE_ZONE = 50;
const STARTS_AFTER = 10;
const TOSS_MS = 300;
/** From so near, a tap meets what it was meant for, also while the page moves. */
const NEARBY = 48;
/** It can be read in its first frame: while a page is made, a slow browser takes long for the next. */
const FIRST_SIGHT = animatesNatively ? 0 : 0.4;

/** A page that comes and goes as the device's own do: an iPhone's from the side, others from nearby. */
export function MovingPage({ motion, isTransparent, width, swipe, style, children }: Props) {
  const [place] = useState(() => new Animated.Value(motion === 'arriving' ? FIRST_SIGHT : 1));
  const [isPushed, setPushed] = useState(false);

  useEffect(() => {
    if (motion) moveTo(place, motion === 'arriving' ? 1 : 0, MOTION_MS[motion]);
  }, [motion, place]);

  const latest = useRef({ swipe, width });
  latest.current = { swipe, width };
  const [pushing] = useState(() => {
    let comingBack: ReturnType<typeof setTimeout> | undefined;
    function putBack() {
      const ms = stillness.isWanted ? 0 : MOTION_MS.leaving;
      moveTo(place, 1, ms);
      comingBack = setTimeout(() => {
        setPushed(false);
        latest.current.swipe?.onCancel();
      }, ms);
    }
    return PanResponder.create({
      onMoveShouldSetPanResponderCapture: (_event, { moveX, dx, dy }) => {
        const left = latest.current.swipe?.left ?? Number.NaN;
        return moveX - dx - left < SWIPE_ZONE && dx > STARTS_AFTER && dx > 2 * Math.abs(dy);
      },
      onPanResponderGrant: () => {
        clearTimeout(comingBack);
        setPushed(true);
        latest.current.swipe?.onStart();
      },
      onPanResponderMove: (_event, { dx }) => {
        place.setValue(1 - Math.max(0, dx) / latest.current.width);
      },
      onPanResponderRelease: (_event, { dx, vx }) => {
        const isFar = dx + vx * TOSS_MS > latest.current.width / 2;
        if (!isFar || !latest.current.swipe?.close()) putBack();
      },
      onPanResponderTerminate: putBack,
    });
  });

  const comesFromSide = device.os === 'ios' || isPushed;
  const translateX = place.interpolate({
    inputRange: [0, 1],
    outputRange: [comesFromSide ? width : NEARBY, 0],
  });
  const moved = {
    ...((isTransparent || !comesFromSide) && { opacity: place }),
    ...(!isTransparent && { transform: [{ translateX }] }),
  };
  return (
    <Animated.View
      // Also where something has come over the page while it was being pushed: it has to find back.
      {...((swipe || isPushed) && pushing.panHandlers)}
      style={[styles.page, style, (motion || isPushed) && moved]}
    >
      {children}
    </Animated.View>
  );
}

function moveTo(place: Animated.Value, toValue: number, duration: number) {
  const easing = Easing.out(Easing.cubic);
  Animated.timing(place, { toValue, duration, easing, useNativeDriver: animatesNatively }).start();
}

const styles = StyleSheet.create({ page: { flex: 1 } });
