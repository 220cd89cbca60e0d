import {
  createContext,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import {
  Animated,
  KeyboardAvoidingView,
  PanResponder,
  type PanResponderGestureState,
  Pressable,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { animatesNatively } from '../../platform/animatesNatively';
import { keepKeysIn } from '../../platform/dialogKeys';
import { interactions } from '../../platform/interactions';
import { nameDialog } from '../../platform/nameDialog';
import { stillness } from '../../platform/stillness';
import { DuoMeasuredLayoutContext } from '../theme/DuoMeasuredLayout';
import { BackPress } from './BackPress';

export interface ModalContainerProps {
  /** A tap on the dimmed area closes it, as the back button always does. */
  maskClosable?: boolean;
  onModalDidShow?: () => void;
  /** It has gone, whatever closed it. */
  onModalDidHidden?: () => void;
  animation?: boolean;
  animationIn?: 'slideInUp' | 'slideInDown' | 'slideInLeft' | 'slideInRight';
  animationOut?: 'slideOutDown' | 'slideOutUp' | 'slideOutLeft' | 'slideOutRight';
  /** Layout of the whole screen around the content; its background replaces the dimming. */
  containerStyle?: StyleProp<ViewStyle>;
  /** A swipe this long towards the edge closes content that slid in. */
  swipeThreshold?: number;
  children?: ReactNode;
  ref?: Ref<ModalHandle>;
}

export interface ModalHandle {
  /** Settles when the pop-up has gone. */
  close(): Promise<void>;
}

/** Lets content close the pop-up that it stands in. */
export const PopupContext = createContext<ModalHandle>({ close: async () => {} });

const DURATION_MS = 220;
const MAX_SHEET_WIDTH = 640;
// Lists and wheels fill a sheet below its header, so only there can a swipe mean the sheet itself.
const SHEET_HEADER_HEIGHT = 56;

const edges = {
  slideInUp: { x: 0, y: 1 },
  slideOutDown: { x: 0, y: 1 },
  slideInDown: { x: 0, y: -1 },
  slideOutUp: { x: 0, y: -1 },
  slideInLeft: { x: -1, y: 0 },
  slideOutLeft: { x: -1, y: 0 },
  slideInRight: { x: 1, y: 0 },
  slideOutRight: { x: 1, y: 0 },
};
const inPlace = { x: 0, y: 0 };

/** Presents one element above the screens. */
export function ModalContainer(props: ModalContainerProps) {
  const { maskClosable = true, containerStyle, children, ref } = props;
  const latest = useRef(props);
  latest.current = props;
  const { width, height } = useWindowDimensions();
  const [animation] = useState(() => props.animation !== false && !stillness.isWanted);
  const [shown] = useState(() => new Animated.Value(animation ? 0 : 1));
  const [dragged] = useState(() => new Animated.Value(0));
  const [stage, setStage] = useState<'open' | 'closing' | 'closed'>('open');
  const sheet = useRef<View>(null);
  const dialog = useRef<View>(null);

  const [modal] = useState(() => {
    // The animation is for the eye. A timer ends it, since a hidden browser tab draws no frames.
    async function move(toValue: 0 | 1) {
      if (!animation) return;
      const end = interactions.start();
      Animated.timing(shown, {
        toValue,
        duration: DURATION_MS,
        useNativeDriver: animatesNatively,
      }).start();
      await new Promise((resolve) => setTimeout(resolve, DURATION_MS));
      end();
    }
    async function leave() {
      setStage('closing');
      await move(0);
      setStage('closed');
      latest.current.onModalDidHidden?.();
    }
    let leaving: Promise<void> | undefined;
    return {
      async appear() {
        await move(1);
        nameDialog(dialog.current);
        if (!leaving) latest.current.onModalDidShow?.();
      },
      close() {
        leaving ??= leave();
        return leaving;
      },
    };
  });
  useImperativeHandle(ref, () => modal, [modal]);
  useEffect(() => {
    modal.appear();
  }, [modal]);
  useEffect(() => keepKeysIn(dialog.current), []);

  if (stage === 'closed') return null;

  const entry = props.animationIn ? edges[props.animationIn] : inPlace;
  const exit = props.animationOut ? edges[props.animationOut] : entry;
  const edge = stage === 'open' ? entry : exit;
  const isSheet = entry.y !== 0;
  const sheetWidth = Math.min(width, MAX_SHEET_WIDTH);
  const { backgroundColor = 'rgba(0, 0, 0, 0.5)', ...layout } =
    StyleSheet.flatten(containerStyle) ?? {};

  const swipe = PanResponder.create({
    onMoveShouldSetPanResponder: (_event, gesture) => {
      if (!props.swipeThreshold || !maskClosable || lengthTowards(exit, gesture) < 10) return false;
      const isSideways = Math.abs(gesture.dx) > Math.abs(gesture.dy);
      if (isSideways !== (exit.x !== 0)) return false;
      // Where the gesture began: `y0` is only known once it is ours.
      const startY = gesture.moveY - gesture.dy;
      return !isSheet || startY - (sheet.current?.offsetTop ?? 0) < SHEET_HEADER_HEIGHT;
    },
    onPanResponderMove: (_event, gesture) => {
      dragged.setValue(Math.max(0, lengthTowards(exit, gesture)));
    },
    onPanResponderRelease: (_event, gesture) => {
      if (lengthTowards(exit, gesture) >= (props.swipeThreshold ?? 0)) modal.close();
      else dragged.setValue(0);
    },
    onPanResponderTerminate: () => dragged.setValue(0),
  });

  function away(length: number, sign: number) {
    const hidden = shown.interpolate({ inputRange: [0, 1], outputRange: [length * sign, 0] });
    return Animated.add(hidden, Animated.multiply(dragged, sign));
  }

  const content = (
    <Animated.View
      {...swipe.panHandlers}
      ref={sheet}
      style={[
        styles.content,
        isSheet && { width: sheetWidth },
        edge === inPlace
          ? { opacity: shown }
          : {
              transform: [
                { translateX: away(width, edge.x) },
                { translateY: away(height, edge.y) },
              ],
            },
      ]}
    >
      {children}
    </Animated.View>
  );

  return (
    <PopupContext value={modal}>
      {/* Before the content: one of its own, for a "Cancel" that does more, is newer and asked first. */}
      <BackPress onBack={modal.close} />
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor, opacity: shown }]}>
        <Pressable
          style={StyleSheet.absoluteFill}
          focusable={false}
          accessible={false}
          testID="popup-mask"
          onPress={() => maskClosable && modal.close()}
        />
      </Animated.View>
      <KeyboardAvoidingView
        behavior="padding"
        style={[StyleSheet.absoluteFill, stage === 'open' ? styles.passTouches : styles.noTouches]}
      >
        <View
          ref={dialog}
          role="dialog"
          aria-modal
          style={[styles.container, styles.passTouches, layout]}
        >
          {isSheet ? (
            <DuoMeasuredLayoutContext value={{ width: sheetWidth, height }}>
              {content}
            </DuoMeasuredLayoutContext>
          ) : (
            content
          )}
        </View>
      </KeyboardAvoidingView>
      {/* After the content: like a tap, another press while it leaves says nothing to whoever was answered. */}
      {stage === 'closing' && <BackPress />}
    </PopupContext>
  );
}

function lengthTowards(edge: { x: number; y: number }, { dx, dy }: PanResponderGestureState) {
  return dx * edge.x + dy * edge.y;
}

const styles = StyleSheet.create({
  container: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  // On a layer of its own: Chromium would dim the corners of what has faded in once more.
  content: { maxWidth: '100%', maxHeight: '100%', backfaceVisibility: 'hidden' },
  passTouches: { pointerEvents: 'box-none' },
  noTouches: { pointerEvents: 'none' },
});
