/*
 * Opens a panel next to the element that was pressed, in an overlay above the screen. `show` asks
 * `onWillShow`, then has `useAnchor` provide the frame of the element and the room around it; as
 * long as there is a frame, the panel is drawn. `Panel` works out from these on which side it
 * fits. A tap beside it, the back button and the handle all close it through `hide`.
 */
import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import {
  Pressable,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import type { WindowFrame } from '../../platform/measureInWindow';
import { Touchable } from '../form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { BackPress } from './BackPress';
import { useAnchor } from './useAnchor';
import { useOverlay } from './useOverlay';

export interface PopoverHandle {
  show(): void;
  hide(): void;
}

interface Props {
  /** What opens the panel when pressed. */
  children: ReactNode;
  renderContent: () => ReactNode;
  /** False keeps the panel closed. */
  onWillShow?: () => boolean | undefined | Promise<boolean | undefined>;
  onShown?: () => void;
  /**
   * Runs on every `hide`, even if the panel wasn't open.
   */
  onHidden?: () => void;
  /**
   * Stops presses only; `show` on the reference still opens the panel.
   */
  disabled?: boolean;
  /** A tap beside the panel closes it, unless something typed there would be gone. */
  maskClosable?: boolean;
  /** The panel takes the whole width of the pane. */
  isWide?: boolean;
  style?: StyleProp<ViewStyle>;
  panelStyle?: StyleProp<ViewStyle>;
  ref?: Ref<PopoverHandle>;
}

/** Most of them are one line of text. */
const HIT_SLOP = { top: 10, bottom: 10 };

/** A small panel beside the element that opens it. */
export function Popover(props: Props) {
  const { children, renderContent, onWillShow, disabled, maskClosable = true } = props;
  const { isWide, style, panelStyle, ref } = props;
  const anchor = useRef<View>(null);
  const { frame, room, open, close } = useAnchor(anchor);

  async function show() {
    // `undefined` counts as consent, so a callback without a result doesn't block the panel.
    if ((await onWillShow?.()) === false) return;
    await open();
    props.onShown?.();
  }
  function hide() {
    close();
    props.onHidden?.();
  }
  // Without dependencies the handle is renewed after each render, so that it calls the latest
  // `onWillShow` and `onHidden`.
  useImperativeHandle(ref, () => ({ show, hide }));

  useOverlay(
    frame && (
      <Panel {...{ frame, room, isWide, maskClosable }} style={panelStyle} onClose={hide}>
        {renderContent()}
      </Panel>
    ),
    hide,
  );

  return (
    <Touchable
      ref={anchor}
      style={style}
      hitSlop={HIT_SLOP}
      disabled={disabled}
      accessibilityRole="button"
      aria-expanded={Boolean(frame)}
      aria-disabled={disabled}
      onPress={show}
    >
      {children}
    </Touchable>
  );
}

interface PanelProps {
  frame: WindowFrame;
  /**
   * The left and right bounds of the pane, measured from the left of the window like `frame.x`.
   */
  room: { left: number; right: number };
  isWide?: boolean;
  style?: StyleProp<ViewStyle>;
  maskClosable: boolean;
  onClose: () => void;
  children: ReactNode;
}

/**
 * `gap` parts the panel from its element; `edge` is kept free at the borders of the window and the
 * pane.
 */
const gap = 4;
const edge = 8;

function Panel(props: PanelProps) {
  const { frame, room, isWide, style, maskClosable, onClose, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const window = useWindowDimensions();

  const spaceBelow = window.height - frame.y - frame.height - gap - edge;
  const spaceAbove = frame.y - gap - edge;
  // Below is preferred if it offers 240 or at least as much as above. In a window 800 high, an
  // element at y 600 with height 40 leaves 148 below and 588 above, so the panel goes above, with
  // `bottom` at 204.
  const isBelow = spaceBelow >= Math.min(240, spaceAbove);
  // An element whose centre lies in the right half of the pane shares its right edge with the
  // panel, which then grows to the left, where there is more room.
  const isRight = frame.x + frame.width / 2 > (room.left + room.right) / 2;
  // The wide case has to come last: it sets both sides, overriding the one chosen before, and
  // lifts the width limit.
  const place = {
    ...(isBelow
      ? { top: frame.y + frame.height + gap }
      : { bottom: window.height - frame.y + gap }),
    ...(isRight
      ? { right: window.width - Math.min(room.right - edge, frame.x + frame.width) }
      : { left: Math.max(room.left + edge, frame.x) }),
    maxHeight: isBelow ? spaceBelow : spaceAbove,
    maxWidth: room.right - room.left - 2 * edge,
    ...(isWide && { left: room.left, right: window.width - room.right, maxWidth: undefined }),
  };
  return (
    <>
      <BackPress onBack={onClose} />
      <Pressable
        style={StyleSheet.absoluteFill}
        accessible={false}
        focusable={false}
        testID="popup-mask"
        onPress={maskClosable ? onClose : undefined}
      />
      <View style={[styles.panel, place, style]}>{children}</View>
    </>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    panel: {
      position: 'absolute',
      minWidth: 120,
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
      boxShadow: '0 4px 20px #00000033',
    },
  });
}
