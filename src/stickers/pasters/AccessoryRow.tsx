import { Text } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { pasterStyles } from './pasterStyles';

interface Props {
  title: string;
  onPress: () => void;
}

/** Leads on from a page about a sticker. */
export function AccessoryRow({ title, onPress }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, pasterStyles);
  return (
    <DebouncedTouchable style={styles.row} accessibilityRole="button" onPress={onPress}>
      <Text style={styles.rowTitle}>{title}</Text>
      <IconFont name="ic_arrow_10" size={10} color={theme.colors.qk_tertiaryInfoColor} />
    </DebouncedTouchable>
  );
}
