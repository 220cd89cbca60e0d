/*
 * Draws a list of path strings as round-ended strokes of one colour on a 24 by 24 grid, scaled to
 * size unless width or height is given; the paths serve as keys, so they must differ.
 */
import type { ColorValue } from 'react-native';
import Svg, { Path } from 'react-native-svg';

interface Props {
  /** One of `pictures`. */
  source: string[];
  color: ColorValue;
  size?: number;
  width?: number;
  height?: number;
}

export function AssistantSvg({ source, color, size = 20, width = size, height = size }: Props) {
  const line = {
    stroke: color,
    strokeWidth: 2,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
  } as const;
  return (
    <Svg viewBox="0 0 24 24" width={width} height={height} fill="none">
      {source.map((path) => (
        <Path key={path} d={path} {...line} />
      ))}
    </Svg>
  );
}
