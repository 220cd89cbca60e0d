import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { FittingText } from '../../platform/FittingText';
import { ignoreClickAfterDrag } from '../../platform/ignoreClickAfterDrag';
import { Swipeable } from '../../platform/Swipeable';
import type { SwipeableHandle } from '../../platform/SwipeableProps';
import { AppColors, type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

export interface SwipeAction {
  text: string;
  /** Dark: red is what deletes, stops or cancels. */
  isSafe?: boolean;
  onPress: () => void;
}

export interface SwipeRowHandle {
  close(): void;
}

interface Props {
  children: ReactNode;
  /** What a swipe to the right uncovers. */
  leftActions?: SwipeAction[];
  /** What a swipe to the left uncovers. */
  rightActions?: SwipeAction[];
  disabled?: boolean;
  onOpen?: (side: 'left' | 'right') => void;
  ref?: Ref<SwipeRowHandle>;
}

const ACTION_WIDTH = 90;
const noActions: SwipeAction[] = [];
/** Two of them beside each other are told apart. They hold white text in both themes. */
const SAFE_COLORS = ['#4a5059', '#686e77'];

/** A row with buttons behind it, which a swipe uncovers. It closes when one of them was pressed. */
export function SwipeRow(props: Props) {
  const { children, leftActions, rightActions, disabled } = props;
  const hasActions = Boolean(leftActions?.length || rightActions?.length);
  // As long as it can't be swiped, nothing remembers that it was open.
  return disabled || !hasActions ? children : <RowBeforeActions {...props} />;
}

function RowBeforeActions(props: Props) {
  const { children, leftActions = noActions, rightActions = noActions, onOpen } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const swipeable = useRef<SwipeableHandle>(null);
  const [isMoved, setIsMoved] = useState(false);
  const [isOpen, setIsOpen] = useState(false);
  useImperativeHandle(props.ref, () => ({ close: () => swipeable.current?.close() }));

  // Most rows are never swiped: only their room is drawn, and the keyboard passes by.
  const draw = (actions: SwipeAction[]) => (
    <View style={[styles.actions, { width: actions.length * ACTION_WIDTH }]}>
      {(isMoved ? actions : noActions).map(({ text, isSafe, onPress }, index) => (
        <TouchableOpacity
          key={text}
          style={[styles.action, isSafe && { backgroundColor: SAFE_COLORS[index % 2] }]}
          accessibilityRole="button"
          onPress={() => {
            swipeable.current?.close();
            onPress();
          }}
        >
          <FittingText numberOfLines={2} style={styles.text}>
            {text}
          </FittingText>
        </TouchableOpacity>
      ))}
    </View>
  );

  return (
    <Swipeable
      ref={swipeable}
      left={draw(leftActions)}
      leftWidth={leftActions.length * ACTION_WIDTH}
      right={draw(rightActions)}
      rightWidth={rightActions.length * ACTION_WIDTH}
      isOpen={isOpen}
      onOpenDrag={() => {
        setIsMoved(true);
        ignoreClickAfterDrag();
      }}
      onCloseDrag={ignoreClickAfterDrag}
      onWillOpen={() => setIsOpen(true)}
      onClose={() => {
        setIsMoved(false);
        setIsOpen(false);
      }}
      onOpen={(side) => onOpen?.(side)}
    >
      {children}
    </Swipeable>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    actions: { flexDirection: 'row' },
    action: {
      width: ACTION_WIDTH,
      paddingHorizontal: 6,
      justifyContent: 'center',
      backgroundColor: theme.colors.qk_primaryButtonColor,
    },
    text: { ...text.label, textAlign: 'center', color: AppColors.white },
  });
}
