/*
 * Draws a robot's head as vector shapes that scale with the requested size.
 */
import Svg, { Circle, Path, Rect } from 'react-native-svg';

/**
 * The coordinates belong to a box of 72 by 72, so a size of 36 halves everything, strokes
 * included. Later shapes cover earlier ones: the dark face has to come before the eyes and the
 * mouth.
 */
export function RobotPicture({ size }: { size: number }) {
  return (
    <Svg width={size} height={size} viewBox="0 0 72 72">
      <Path d="M36 6v10" stroke="#5a4bd1" strokeWidth={4} strokeLinecap="round" />
      <Circle cx={36} cy={6} r={5} fill="#f0a020" />
      <Rect x={4} y={32} width={8} height={16} rx={4} fill="#5a4bd1" />
      <Rect x={60} y={32} width={8} height={16} rx={4} fill="#5a4bd1" />
      <Rect x={10} y={16} width={52} height={46} rx={16} fill="#ffffff" />
      <Rect x={16} y={23} width={40} height={26} rx={12} fill="#2f4a8f" />
      <Circle cx={28} cy={35} r={4} fill="#8fe3ff" />
      <Circle cx={44} cy={35} r={4} fill="#8fe3ff" />
      <Path d="M30 42c3 3 9 3 12 0" stroke="#8fe3ff" strokeWidth={2.5} strokeLinecap="round" />
      <Rect x={26} y={62} width={20} height={8} rx={4} fill="#5a4bd1" />
    </Svg>
  );
}
