import { useTheme } from '../theme/ThemeKit';
import { IconFont, type IconFontProps } from './IconFont';

interface Props extends Pick<IconFontProps, 'size' | 'style'> {
  isOn: boolean;
  /** It can't be changed. */
  isFixed?: boolean;
  /** On a coloured ground. */
  color?: string;
}

/** The round tick of rows and choices. What is pressed around it says so to those who can't see it. */
export function Tick({ isOn, isFixed, size = 20, color, style }: Props) {
  const { colors } = useTheme();
  const usual = isOn ? colors.qk_primaryColor : colors.qk_quatemaryInfoColor;
  return (
    <IconFont
      name={isOn ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
      size={size}
      color={color ?? (isFixed ? `${usual}66` : usual)}
      style={style}
    />
  );
}
