import { TouchableOpacity, type TouchableOpacityProps } from 'react-native';

/**
 * A row that opens wherever it is tapped and has buttons of its own. No button may lie within another
 * one: what the keyboard and screen readers find beside the others is its `RowTitle`.
 */
export const RowWithButtons = (props: TouchableOpacityProps) => (
  <TouchableOpacity accessible={false} focusable={false} {...props} />
);

/** The name of such a row, which does what a tap on the row does. */
export const RowTitle = (props: TouchableOpacityProps) => (
  <TouchableOpacity accessibilityRole="button" {...props} />
);
