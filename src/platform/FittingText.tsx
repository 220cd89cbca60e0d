import { Text, type TextProps } from 'react-native';
import { linesForWords } from './linesForWords';

/**
 * A text that must be read whole: it shrinks, down to half its size, to the room that there is. It has
 * one line, or as many as `numberOfLines` says, and a single word stays in one.
 */
export function FittingText({ numberOfLines = 1, ...props }: TextProps) {
  const lines = linesForWords(props.children, numberOfLines);
  return <Text {...props} numberOfLines={lines} adjustsFontSizeToFit minimumFontScale={0.5} />;
}
