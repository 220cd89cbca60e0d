/*
 * Draws one tappable line: a title with the keyword highlighted in it, and an arrow at the right
 * end. It keeps no state and leaves the effect of a tap to its caller, so cells of different kinds
 * can share it.
 */
import { StyleSheet } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { HighlightText } from '../../components/form/HighlightText';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  title: string;
  keyword: string;
  onPress: () => void;
}

/** The name of a place in the application, which a tap opens. */
export function EntryRow({ title, keyword, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable role="button" style={styles.row} onPress={onPress}>
      <HighlightText style={styles.title} numberOfLines={1} text={title} keyword={keyword} />
      <IconFont name="ic_arrow_10" size={13} color="#8C8C8C" />
    </DebouncedTouchable>
  );
}

/**
 * Background and text style come from the theme, so these can't be constants of the module. The
 * title may shrink, which keeps the arrow in view beside a long name.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.value, flexShrink: 1 },
  });
}
