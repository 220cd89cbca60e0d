import { memo, type ReactElement, type ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';

interface Props extends ViewProps {
  /** Tells the platform list which row must stay drawn. */
  onFocusCapture?: () => void;
  /** The row and, but for the last one, the separator below it. */
  children?: ReactNode;
}

/**
 * Holds one row of a list. The platform list draws each of its cells anew at every step of a
 * scroll; this one goes along only when its row has changed.
 */
export const ListCell = memo(
  ({ children, style, onLayout, onFocusCapture }: Props) => {
    const events = { onLayout, onFocusCapture };
    return (
      <View style={style} {...events}>
        {children}
      </View>
    );
  },
  (before, after) => {
    const [row, separator] = partsOf(before);
    const [nextRow, nextSeparator] = partsOf(after);
    return row === nextRow && isSame(separator, nextSeparator);
  },
);

function partsOf({ children }: Props) {
  return [children].flat() as (ReactElement<Record<string, unknown>> | null | undefined)[];
}

function isSame(one: ReturnType<typeof partsOf>[0], other: typeof one): boolean {
  if (!one || !other) return one === other;
  if (one.type !== other.type) return false;
  return Object.keys({ ...one.props, ...other.props }).every(
    (name) => one.props[name] === other.props[name],
  );
}
