/*
 * Maps the shared swipe props onto the gesture library's row. The parent holds `isOpen` and learns
 * of changes through the callbacks.
 */
import { View } from 'react-native';
import ReanimatedSwipeable from 'react-native-gesture-handler/ReanimatedSwipeable';
import { type SwipeableProps, swiping } from './SwipeableProps';

/** A row that is pushed aside by a finger, and stays there when it was pushed far enough. */
export function Swipeable(props: SwipeableProps) {
  // The widths merely switch a side on here: with 0 nothing is rendered for it. The library
  // reports the direction of the swipe, whereas `onOpen` wants the uncovered side, so `left`
  // becomes `right`. While open, `box-only` keeps touches from the children.
  const { ref, left, leftWidth, right, rightWidth, isOpen, children } = props;
  return (
    <ReanimatedSwipeable
      ref={ref as never}
      friction={swiping.friction}
      overshootLeft={false}
      overshootRight={false}
      dragOffsetFromLeftEdge={swiping.startsAfter}
      dragOffsetFromRightEdge={swiping.startsAfter}
      renderLeftActions={leftWidth ? () => left : undefined}
      renderRightActions={rightWidth ? () => right : undefined}
      onSwipeableOpenStartDrag={props.onOpenDrag}
      onSwipeableCloseStartDrag={props.onCloseDrag}
      onSwipeableWillOpen={props.onWillOpen}
      onSwipeableClose={props.onClose}
      onSwipeableOpen={(direction) => props.onOpen(direction === 'left' ? 'right' : 'left')}
    >
      <View pointerEvents={isOpen ? 'box-only' : 'auto'}>{children}</View>
    </ReanimatedSwipeable>
  );
}
