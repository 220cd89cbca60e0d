import { Text, type TextProps } from 'react-native';

/** A line for a figure that must be read whole: it shrinks, down to half its size, to the room that there is. */
export function FittingText(props: TextProps) {
  return <Text numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.5} {...props} />;
}
