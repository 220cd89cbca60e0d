import type { ComponentProps } from 'react';
import Svg, { Path, Rect } from 'react-native-svg';

interface Props extends Omit<ComponentProps<typeof Svg>, 'color'> {
  color: string;
}

/** A board with a rising line: the courses on running a shop. */
export function CampCourseIcon({ color, ...others }: Props) {
  const line = { stroke: color, strokeWidth: 1.8 };
  const round = { ...line, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;
  return (
    <Svg width={24} height={24} viewBox="0 0 24 24" fill="none" {...others}>
      <Rect x={3} y={3.5} width={18} height={13} rx={2} {...line} />
      <Path d="M7 12.5 10.5 9l3 2L17 7" {...round} />
      <Path d="M14.5 7H17v2.5" {...round} />
      <Path d="M12 16.5v4M8.5 20.5h7" {...round} />
    </Svg>
  );
}
