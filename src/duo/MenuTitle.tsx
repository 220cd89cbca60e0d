import { StyleSheet, type TextStyle } from 'react-native';
import { Touchable } from '../components/form/Touchable';
import { IconFont } from '../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { FittingText } from '../platform/FittingText';

export interface MenuTitleProps {
  title: string;
  isOpen?: boolean;
  onPress: () => void;
  /** The page's header makes it smaller where it has little room. */
  textStyle?: TextStyle;
}

/** A page's title that leads to others, for `navigationTitleItem`. */
export function MenuTitle({ title, isOpen, onPress, textStyle }: MenuTitleProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable style={styles.row} hitSlop={10} accessibilityRole="button" onPress={onPress}>
      <FittingText style={[styles.text, textStyle]}>{title}</FittingText>
      <IconFont
        name={isOpen ? 'ic_arrow_10_up' : 'ic_arrow_10_down'}
        size={12}
        color={colors.qk_secondaryInfoColor}
      />
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    row: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
    text: { ...texts(theme).pageTitle, flexShrink: 1 },
  });
}
