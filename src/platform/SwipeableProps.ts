import type { ReactNode, Ref } from 'react';

export interface SwipeableHandle {
  close(): void;
}

export interface SwipeableProps {
  ref?: Ref<SwipeableHandle>;
  /** What a swipe to the right uncovers, and how wide that is. */
  left?: ReactNode;
  leftWidth: number;
  /** What a swipe to the left uncovers. */
  right?: ReactNode;
  rightWidth: number;
  /** An open row takes no presses: they close it. */
  isOpen: boolean;
  onOpenDrag: () => void;
  onCloseDrag: () => void;
  onWillOpen: () => void;
  onOpen: (side: 'left' | 'right') => void;
  onClose: () => void;
  children: ReactNode;
}

export const swiping = {
  friction: 1.5,
  /** A few points more than a tap moves, so that the list still scrolls. */
  startsAfter: 15,
};
