/*
 * Keeps a hint beside an element of a page. `NewbieBubble` draws nothing in its own place: a loop
 * measures the element, asks `bubbleTurns` whether the step may speak and keeps the frame in
 * state. While there is a frame, `Bubble` is laid over the window and places itself by it.
 */
import { NavigationContext } from '@react-navigation/native';
import { type RefObject, useContext, useEffect, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { t } from '../../../core/texts/i18n';
import { isInSight } from '../../../platform/isInSight';
import { measureInWindow, type WindowFrame } from '../../../platform/measureInWindow';
import { useOverlay } from '../../popup/useOverlay';
import type { Theme } from '../../theme/ThemeKit';
import { useTheme, withPropsStyles } from '../../theme/ThemeKit';
import { hintPill } from '../hintPill';
import { bubbleTurns } from './bubbleTurns';
import type { ShownStep } from './newbieTaskSteps';

const FOLLOWING_MS = 250;
const ARROW = 14;
/** Below an element as near as this to the end of the window there is no room. */
const ROOM_BELOW = 50;

interface Props {
  step: ShownStep;
  element: RefObject<View | null>;
  isAbove?: boolean;
}

/**
 * Compares by content, so two measurements with equal numbers count as one.
 */
const isSame = (one?: WindowFrame, other?: WindowFrame) =>
  one === other || JSON.stringify(one) === JSON.stringify(other);

/** Points at an element when its turn comes, wherever it moves. It takes no touches. */
export function NewbieBubble({ step, element, isAbove }: Props) {
  const page = useContext(NavigationContext);
  const window = useWindowDimensions();
  const [frame, setFrame] = useState<WindowFrame>();

  useEffect(() => {
    let isThere = true;
    let timer: ReturnType<typeof setTimeout>;
    async function follow() {
      // Without a navigation page the result is undefined, which counts as being in front.
      const isFront = page?.isFocused() !== false;
      const found = isFront ? await measureInWindow(element.current) : undefined;
      // The effect may have ended during the measuring; going on would set a timer that nobody
      // clears.
      if (!isThere) return;
      const isSeen = found && isInSight(element.current, found, window);
      if (!isSeen) bubbleTurns.leave(step);
      const next = isSeen && bubbleTurns.isTurnOf(step) ? found : undefined;
      // Giving back the last frame spares a new drawing while nothing has moved.
      setFrame((last) => (isSame(last, next) ? last : next));
      // Set only after the round is over, so two rounds of one effect never overlap.
      timer = setTimeout(follow, FOLLOWING_MS);
    }
    follow();
    return () => {
      isThere = false;
      clearTimeout(timer);
      bubbleTurns.leave(step);
    };
  }, [page, element, window, step]);

  useOverlay(frame && <Bubble {...{ frame, step, isAbove }} />, () => setFrame(undefined));
  return null;
}

interface BubbleProps extends Pick<Props, 'step' | 'isAbove'> {
  frame: WindowFrame;
}

function Bubble({ frame, step, isAbove }: BubbleProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width, height } = useWindowDimensions();
  const arrowLeft = frame.x + frame.width / 2 - ARROW / 2;
  // In a window 800 high, an element that ends at 760 has its bubble above it, since 760 + 50 is
  // more than 800.
  const isOnTop = isAbove || frame.y + frame.height + ROOM_BELOW > height;
  const vertical = isOnTop ? { bottom: height - frame.y } : { top: frame.y + frame.height };
  // The box is held at the side where the arrow is, and reaches 30 past the arrow's left edge
  // towards it. With a width of 400 and the arrow at 300, `right` is 70; with the arrow at 123,
  // `left` is 93. Zero keeps it inside the window.
  const side =
    arrowLeft > width / 2
      ? { right: Math.max(0, width - arrowLeft - 30) }
      : { left: Math.max(0, arrowLeft - 30) };
  // The turned square begins 5 from the element and the box 10, so only its tip looks out from
  // under the text.
  const arrowEnd = isOnTop ? { bottom: 5 } : { top: 5 };
  return (
    <View style={StyleSheet.absoluteFill} pointerEvents="none">
      <View style={[styles.row, vertical]}>
        <View style={[styles.arrow, { left: arrowLeft }, arrowEnd]} />
        <Text style={[styles.box, side, isOnTop ? { bottom: 10 } : { top: 10 }]}>
          {t(`newbieStep_${step}`)}
        </Text>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    row: { position: 'absolute', left: 0, right: 0 },
    arrow: {
      position: 'absolute',
      width: ARROW,
      height: ARROW,
      transform: [{ rotate: '45deg' }],
      backgroundColor: theme.colors.qk_primaryInfoColor,
    },
    box: { ...hintPill(theme), position: 'absolute', maxWidth: 200 },
  });
}
