import { Text, type TextProps } from 'react-native';

/**
 * A text that must be read whole: it shrinks, down to half its size, to the room that there is. It has
 * one line, or as many as `numberOfLines` says, between which no word is broken.
 */
export function FittingText(props: TextProps) {
  return <Text numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.5} {...props} />;
}
