import { useTheme } from '../theme/ThemeKit';
import { IconFont, type IconFontProps } from './IconFont';

interface Props extends Pick<IconFontProps, 'size' | 'style'> {
  isOn?: boolean;
  /** Some of what it stands for is ticked. */
  isPartly?: boolean;
  /** It can't be changed. */
  isFixed?: boolean;
  /** On a coloured ground. */
  color?: string;
}

/** The round tick of rows and choices. What is pressed around it tells its state to those who can't see it. */
export function Tick({ isOn, isPartly, isFixed, size = 20, color, style }: Props) {
  const { colors } = useTheme();
  const usual = isOn || isPartly ? colors.qk_primaryColor : colors.qk_quaternaryInfoColor;
  const glyph = isOn ? 'ic_checkbox_sel' : 'ic_checkbox_nor';
  return (
    <IconFont
      name={isPartly ? 'radio_half' : glyph}
      size={size}
      color={color ?? (isFixed ? `${usual}66` : usual)}
      style={style}
    />
  );
}
