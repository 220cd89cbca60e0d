import { type ComponentProps, memo } from 'react';
import Svg, { Path } from 'react-native-svg';
import { ScreenScale } from '../theme/ScreenScale';

interface LineIconProps extends Omit<ComponentProps<typeof Svg>, 'color'> {
  size?: number;
  /** One colour for the whole picture, or one for each of its paths. */
  color?: string | string[];
}

const DEFAULT_COLOR = '#999999';

/** The size to draw for a size of the design. */
export function px(size: number): number {
  return ScreenScale.scaleWidth(size);
}

function LineIcon({ paths, size = px(16), color, ...others }: LineIconProps & { paths: string[] }) {
  return (
    <Svg viewBox="0 0 24 24" width={size} height={size} {...others}>
      {paths.map((d, index) => (
        <Path
          key={d}
          d={d}
          fillRule="evenodd"
          fill={(typeof color === 'string' ? color : color?.[index]) || DEFAULT_COLOR}
        />
      ))}
    </Svg>
  );
}

const lineIcon = (...paths: string[]) =>
  memo((props: LineIconProps) => <LineIcon paths={paths} {...props} />);
export const IconCheckboxChecked = lineIcon(
  'M6 3h12a3 3 0 0 1 3 3v12a3 3 0 0 1-3 3H6a3 3 0 0 1-3-3V6a3 3 0 0 1 3-3zM10.6 16.4l-3.9-3.9 1.4-1.4 2.5 2.5 5.3-5.3 1.4 1.4z',
);
export const IconCheckboxHalfchecked = lineIcon(
  'M6 3h12a3 3 0 0 1 3 3v12a3 3 0 0 1-3 3H6a3 3 0 0 1-3-3V6a3 3 0 0 1 3-3zM8 11h8v2H8z',
);
export const IconCheckboxUnchecked = lineIcon(
  'M6 3h12a3 3 0 0 1 3 3v12a3 3 0 0 1-3 3H6a3 3 0 0 1-3-3V6a3 3 0 0 1 3-3zM6 5a1 1 0 0 0-1 1v12a1 1 0 0 0 1 1h12a1 1 0 0 0 1-1V6a1 1 0 0 0-1-1z',
);
export const IconRadioChecked = lineIcon(
  'M12 2a10 10 0 1 0 0 20a10 10 0 0 0 0-20zM12 4a8 8 0 1 1 0 16a8 8 0 0 1 0-16zM12 7a5 5 0 1 0 0 10a5 5 0 0 0 0-10z',
);
export const IconRadioUnchecked = lineIcon(
  'M12 2a10 10 0 1 0 0 20a10 10 0 0 0 0-20zM12 4a8 8 0 1 1 0 16a8 8 0 0 1 0-16z',
);
