import { LinearGradient } from 'expo-linear-gradient';
import type { StyleProp, ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';

interface Props {
  size?: number;
  iconSize?: number;
  colors?: [string, string];
  style?: StyleProp<ViewStyle>;
}

interface RoundProps extends Props {
  showShadow?: boolean;
}

interface SquareProps extends Props {
  radius?: number;
}

interface Drawing {
  colors: [string, string];
  paths: string[];
}

const shadow: ViewStyle = { boxShadow: '1px 2px 3px #0000004d' };

function GradientIcon({
  size,
  iconSize,
  colors,
  paths,
  style,
}: Required<Omit<Props, 'style'>> & Drawing & { style: StyleProp<ViewStyle> }) {
  const box: ViewStyle = {
    width: size,
    height: size,
    alignItems: 'center',
    justifyContent: 'center',
  };
  return (
    <LinearGradient
      colors={colors}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={[box, style]}
    >
      <Svg
        viewBox="0 0 24 24"
        width={iconSize}
        height={iconSize}
        fill="none"
        stroke="#FFFFFF"
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
      >
        {paths.map((path) => (
          <Path key={path} d={path} />
        ))}
      </Svg>
    </LinearGradient>
  );
}

const round =
  (drawing: Drawing) =>
  ({ size = 44, iconSize = 24, showShadow = true, style, ...props }: RoundProps) => (
    <GradientIcon
      {...drawing}
      {...props}
      {...{ size, iconSize }}
      style={[{ borderRadius: size / 2 }, showShadow && shadow, style]}
    />
  );

const square =
  (drawing: Drawing) =>
  ({ size = 20, iconSize = 14, radius = 4, style, ...props }: SquareProps) => (
    <GradientIcon
      {...drawing}
      {...props}
      {...{ size, iconSize }}
      style={[{ borderRadius: radius }, style]}
    />
  );

export const AiModelIcon = round({
  colors: ['#9999FF', '#4D4DFF'],
  paths: [
    'M20.38 3.46 16 2a4 4 0 0 1-8 0L3.62 3.46a2 2 0 0 0-1.34 2.23l.58 3.47a1 1 0 0 0 .99.84H6v10c0 1.1.9 2 2 2h8a2 2 0 0 0 2-2V10h2.15a1 1 0 0 0 .99-.84l.58-3.47a2 2 0 0 0-1.34-2.23',
  ],
});

export const AiTryOnIcon = round({
  colors: ['#FF99DD', '#FF3478'],
  paths: ['M19 21v-2a4 4 0 0 0-4-4H9a4 4 0 0 0-4 4v2', 'M8 7a4 4 0 1 0 8 0a4 4 0 1 0-8 0'],
});

export const AiVideoIcon = round({
  colors: ['#7AF5C4', '#13C27C'],
  paths: [
    'm16 13 5.223 3.482a.5.5 0 0 0 .777-.416V7.87a.5.5 0 0 0-.752-.432L16 10.5',
    'M4 6h10a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V8a2 2 0 0 1 2-2z',
  ],
});

export const TrafficAcquisitionIcon = square({
  colors: ['#7AF5C4', '#13C27C'],
  paths: [
    'M11 4.702a.705.705 0 0 0-1.203-.498L6.413 7.587A1.4 1.4 0 0 1 5.416 8H3a1 1 0 0 0-1 1v6a1 1 0 0 0 1 1h2.416a1.4 1.4 0 0 1 .997.413l3.383 3.384A.705.705 0 0 0 11 19.298z',
    'M16 9a5 5 0 0 1 0 6',
    'M19.364 18.364a9 9 0 0 0 0-12.728',
  ],
});

export const MarketingActivityIcon = square({
  colors: ['#cb361f', '#d1441f'],
  paths: [
    'M12 3q1 4 4 6.5t3 5.5a1 1 0 0 1-14 0 5 5 0 0 1 1-3 1 1 0 0 0 5 0c0-2-1.5-3-1.5-5q0-2 2.5-4',
  ],
});
