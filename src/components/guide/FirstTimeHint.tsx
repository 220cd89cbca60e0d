import { NavigationContext } from '@react-navigation/native';
import { type ReactNode, useContext, useEffect, useRef } from 'react';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { AppStorage } from '../../core/AppStorage';
import { isChineseLocale } from '../../core/texts/i18n';
import type { WindowFrame } from '../../platform/measureInWindow';
import { PopupHost } from '../popup/PopupHost';
import { useAnchor } from '../popup/useAnchor';
import { useOverlay } from '../popup/useOverlay';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { bubbleTurns } from './newbie/bubbleTurns';

const SETTLING_MS = 200;
/** Whoever reads on meanwhile isn't held up. */
const SHOWN_MS = 6000;
/** Whoever goes on sooner hasn't read it. */
const SEEN_MS = 1000;

interface Props {
  /** Under which the device keeps that the hint was shown. */
  storageKey: string;
  text: string;
  /** The page has what it shows, so the element stays where it is. */
  isReady: boolean;
  /** Nobody has to press it away: the page stays in use below it. */
  isPassing?: boolean;
  /** In all languages and on wide windows too. */
  isForEverybody?: boolean;
  /** The element that is explained. */
  children: ReactNode;
}

/** Two hints at once would lie one over the other: each waits for the one before. */
let lastTurn: Promise<unknown> = Promise.resolve();

const pause = (ms: number) =>
  new Promise((resolve) => {
    setTimeout(resolve, ms);
  });

/** Explains an element when it is there for the first time on this device. */
export function FirstTimeHint(props: Props) {
  const { storageKey, text, isReady, isPassing, isForEverybody, children } = props;
  const page = useContext(NavigationContext);
  const element = useRef<View>(null);
  const { frame, room, open, close } = useAnchor(element);
  const end = useRef((_isRead: boolean) => {});

  // biome-ignore lint/correctness/useExhaustiveDependencies: they are new with each drawing
  useEffect(() => {
    const isForReader = isForEverybody || (!ScreenScale.isLandscape() && isChineseLocale());
    if (!isReady || !isForReader) return;
    let isThere = true;
    const isInFront = () =>
      isThere &&
      page?.isFocused() !== false &&
      !PopupHost.count().open &&
      !bubbleTurns.isAnyInSight;

    async function explain() {
      if (!isInFront()) return;
      const missing = await AppStorage.load({ key: storageKey }).catch(({ name }: Error) => name);
      if (missing !== 'NotFoundError') return;
      await pause(SETTLING_MS);
      // What nobody has seen doesn't count: it comes when the page is in front again.
      if (!isInFront()) return;
      await open();
      const ended = new Promise<boolean>((resolve) => {
        end.current = resolve;
      });
      if (await Promise.race([ended, pause(SEEN_MS).then(isInFront)])) {
        AppStorage.save({ key: storageKey, data: '1' }).catch(() => undefined);
        await Promise.race([ended, pause(SHOWN_MS - SEEN_MS)]);
      }
      close();
    }
    const takeTurn = () => {
      lastTurn = lastTurn.then(explain).catch(() => undefined);
    };

    takeTurn();
    const stopWatching = page?.addListener('focus', takeTurn);
    return () => {
      isThere = false;
      stopWatching?.();
      end.current(false);
    };
  }, [isReady, storageKey]);

  function leave(isRead: boolean) {
    close();
    end.current(isRead);
  }

  useOverlay(
    frame && (
      <Hint {...{ frame, room, text, isPassing }} onRead={() => leave(true)}>
        {children}
      </Hint>
    ),
    () => leave(false),
  );

  return (
    <View ref={element} collapsable={false}>
      {children}
    </View>
  );
}

interface HintProps {
  frame: WindowFrame;
  room: { left: number; right: number };
  text: string;
  isPassing?: boolean;
  onRead: () => void;
  children: ReactNode;
}

const MARGIN = 8;
/** At both sides; above and below there are other lines. */
const RING_MARGIN = 6;
const BUBBLE_WIDTH = 220;
/** Of one that passes: one looks there, and it covers neither the head of a page nor its foot. */
const FROM_TOP = 0.4;
/** Three lines. */
const BUBBLE_HEIGHT = 90;

/** The element in the light, or in a ring, with a bubble below it. */
function Hint({ frame, room, text, isPassing, onRead, children }: HintProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { height } = useWindowDimensions();
  const spot = {
    left: frame.x - MARGIN,
    top: frame.y - MARGIN,
    width: frame.width + 2 * MARGIN,
    height: frame.height + 2 * MARGIN,
  };
  const middle = frame.x + frame.width / 2 - BUBBLE_WIDTH / 2;
  const last = room.right - BUBBLE_WIDTH - MARGIN;
  const left = Math.max(room.left + MARGIN, Math.min(middle, last));
  const below = Math.max(spot.top + spot.height + MARGIN, isPassing ? height * FROM_TOP : 0);
  const hasRoomBelow = below + BUBBLE_HEIGHT < height;
  const place = hasRoomBelow ? { left, top: below } : { left, bottom: height - spot.top + MARGIN };
  if (isPassing) {
    const from = Math.max(room.left, frame.x - RING_MARGIN);
    const to = Math.min(room.right, frame.x + frame.width + RING_MARGIN);
    const ring = { left: from, top: frame.y, width: to - from, height: frame.height };
    return (
      <View style={StyleSheet.absoluteFill} pointerEvents="none">
        <View style={[styles.ring, ring]} />
        <Text style={[styles.bubble, styles.passing, place]}>{text}</Text>
      </View>
    );
  }
  return (
    <Pressable style={styles.layer} accessibilityRole="button" onPress={onRead}>
      <View style={[styles.spot, spot]} pointerEvents="none">
        {children}
      </View>
      <Text style={[styles.bubble, place]}>{text}</Text>
    </Pressable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    layer: { ...StyleSheet.absoluteFill, backgroundColor: '#00000066' },
    spot: {
      position: 'absolute',
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 999,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    ring: {
      position: 'absolute',
      borderRadius: 8,
      borderWidth: 2,
      borderColor: colors.qk_orangeColor,
    },
    bubble: {
      ...texts(theme).body,
      position: 'absolute',
      width: BUBBLE_WIDTH,
      padding: 12,
      borderRadius: 8,
      overflow: 'hidden',
      color: colors.qk_primaryInfoColor,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    passing: { color: '#FFFFFF', backgroundColor: '#3f444c' },
  });
}
