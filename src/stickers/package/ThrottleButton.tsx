import type { ComponentProps } from 'react';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';

export type ThrottleButtonProps = ComponentProps<typeof DebouncedTouchable>;

/** A press that follows another one too soon is none. */
export const ThrottleButton = (props: ThrottleButtonProps) => (
  <DebouncedTouchable accessibilityRole="button" {...props} />
);
