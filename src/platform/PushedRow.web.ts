import { Animated } from 'react-native';
import { type SwipeableProps, swiping } from './SwipeableProps';
import { stillness } from './stillness';

/** Quick at first, and without swinging past its end. */
const SPRING = {
  mass: 2,
  stiffness: 700,
  damping: 75,
  overshootClamping: true,
  // What nobody sees any more would only keep the row from taking the next press.
  restDisplacementThreshold: 0.5,
  restSpeedThreshold: 20,
  useNativeDriver: false,
};
/** What is let go in motion counts as if it had moved on for so many milliseconds. */
const TOSS_MS = 50;
/** How quick it was is told by so many milliseconds before. */
const RECENT_MS = 100;
const EVENTS = ['pointermove', 'pointerup', 'pointercancel'] as const;

/** Follows the finger that pushes a row aside, and brings the row to rest, open or closed. */
export class PushedRow {
  private readonly x = new Animated.Value(0);
  /** Where the row lies when nobody pushes it. */
  private rest = 0;
  private letGo = () => {};

  constructor(
    private readonly props: () => SwipeableProps,
    place: (x: number) => void,
  ) {
    this.x.addListener(({ value }) => place(value));
  }

  take(press: PointerEvent) {
    const { pointerId, clientX: pressedAt, target } = press;
    if (press.button || !press.isPrimary) return;
    // With a mouse one marks text like this.
    if (press.pointerType === 'mouse' && (target as HTMLElement).matches('input, textarea')) return;
    this.letGo();
    let start: number | undefined;
    let moves: { x: number; time: number }[] = [];

    const follow = (event: PointerEvent) => {
      if (event.pointerId !== pointerId) return;
      const { clientX: x, timeStamp: time } = event;
      moves = moves.filter((move) => time - move.time < RECENT_MS);
      // A press can end unseen, as in a menu of the browser: then it moves on without a button.
      if (event.type !== 'pointermove' || !event.buttons) {
        this.letGo();
        if (start === undefined) return;
        const [first = { x, time }] = moves;
        // What was broken off decides nothing, and its last event may tell no place.
        if (event.type !== 'pointerup') this.comeToRest(this.rest, 0);
        else this.release(x - start, (x - first.x) / Math.max(time - first.time, 1));
        return;
      }
      if (start === undefined) {
        if (Math.abs(x - pressedAt) < swiping.startsAfter) return;
        start = x;
        if (this.rest) this.props().onCloseDrag();
        else this.props().onOpenDrag();
      }
      // One push moves one thing: what lies around the row may follow it too.
      event.stopPropagation();
      moves.push({ x, time });
      this.x.setValue(this.placeAfter(x - start));
    };

    // The finger may leave the row.
    for (const type of EVENTS) addEventListener(type, follow, true);
    this.letGo = () => {
      for (const type of EVENTS) removeEventListener(type, follow, true);
    };
  }

  close() {
    this.comeToRest(0, 0);
  }

  stop() {
    this.letGo();
    this.x.stopAnimation();
  }

  private placeAfter(distance: number) {
    const { leftWidth, rightWidth } = this.props();
    const x = this.rest + distance / swiping.friction;
    return Math.min(Math.max(x, -rightWidth), leftWidth);
  }

  /** Half of what there is to uncover is enough, either way. */
  private release(distance: number, speed: number) {
    const { leftWidth, rightWidth } = this.props();
    const aim = this.rest + (distance + speed * TOSS_MS) / swiping.friction;
    let rest = 0;
    if (this.rest >= 0 && aim > leftWidth / 2) rest = leftWidth;
    if (this.rest <= 0 && aim < -rightWidth / 2) rest = -rightWidth;
    // At its end it would go on beyond it.
    const isThere = this.placeAfter(distance) === rest;
    this.comeToRest(rest, isThere ? 0 : (speed * 1000) / swiping.friction);
  }

  private comeToRest(rest: number, velocity: number) {
    this.rest = rest;
    if (rest) this.props().onWillOpen();
    const motion = stillness.isWanted
      ? Animated.timing(this.x, { toValue: rest, duration: 0, useNativeDriver: false })
      : Animated.spring(this.x, { ...SPRING, toValue: rest, velocity });
    motion.start(({ finished }) => {
      if (!finished) return;
      if (rest) this.props().onOpen(rest > 0 ? 'left' : 'right');
      else this.props().onClose();
    });
  }
}
