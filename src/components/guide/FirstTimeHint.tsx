import { NavigationContext } from '@react-navigation/native';
import { type ReactNode, useContext, useEffect, useRef } from 'react';
import { Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppStorage } from '../../core/AppStorage';
import { isChineseLocale } from '../../core/texts/i18n';
import type { WindowFrame } from '../../platform/measureInWindow';
import { PopupHost } from '../popup/PopupHost';
import { useAnchor } from '../popup/useAnchor';
import { useOverlay } from '../popup/useOverlay';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { hintPill } from './hintPill';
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
  /** In all languages and on wide windows too. */
  isForEverybody?: boolean;
  style?: StyleProp<ViewStyle>;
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
  const { storageKey, text, isReady, isForEverybody, style, children } = props;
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

  useOverlay(frame && <Hint {...{ frame, room, text }} onRead={() => leave(true)} />, () =>
    leave(false),
  );

  return (
    <View ref={element} style={style} collapsable={false}>
      {children}
    </View>
  );
}

interface HintProps {
  frame: WindowFrame;
  room: { left: number; right: number };
  text: string;
  onRead: () => void;
}

/** At both sides; above and below there are other lines. */
const RING_MARGIN = 6;
const RING_WIDTH = 2;
const HEAD_HEIGHT = 56;
/** What is pressed in the head of a page stands at its ends. */
const HEAD_END = 48;

/** A ring around the element, and the words where a page has its title: nobody wants to press there. */
function Hint({ frame, room, text, onRead }: HintProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { top } = useSafeAreaInsets();
  const from = Math.max(room.left, frame.x - RING_MARGIN);
  const to = Math.min(room.right, frame.x + frame.width + RING_MARGIN);
  const height = frame.height + 2 * RING_WIDTH;
  const ring = { left: from, top: frame.y - RING_WIDTH, width: to - from, height };
  const left = room.left + HEAD_END;
  const right = frame.y < top + HEAD_HEIGHT ? from : room.right - HEAD_END;
  return (
    <View style={StyleSheet.absoluteFill} pointerEvents="box-none">
      <View style={[styles.ring, ring]} pointerEvents="none" />
      <View style={[styles.head, { top, left, width: right - left }]} pointerEvents="box-none">
        <Pressable style={styles.bubble} accessibilityRole="button" onPress={onRead}>
          <Text style={styles.text}>{text}</Text>
        </Pressable>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    ring: {
      position: 'absolute',
      borderRadius: 8,
      borderWidth: RING_WIDTH,
      borderColor: colors.qk_primaryInfoColor,
    },
    head: { position: 'absolute', alignItems: 'center' },
    bubble: { minHeight: 44, justifyContent: 'center' },
    text: { ...hintPill(theme), textAlign: 'center' },
  });
}
