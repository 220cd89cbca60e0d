import { StyleSheet } from 'react-native';
import { writtenDay } from '../../core/texts/writtenDay';
import { FittingText } from '../../platform/FittingText';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  onPress: () => void;
  /** The date as text. */
  children?: string;
  /** What an empty box says. */
  name?: string;
  /** Only dims the box: the caller decides what a press does. */
  startDisabled?: boolean;
  onClear?: () => void;
  enableClear?: boolean;
}

export function DateItem(props: Props) {
  const { onPress, children, name, startDisabled = false, onClear, enableClear = false } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const canClear = enableClear && !startDisabled && Boolean(children);
  return (
    <Touchable
      hitSlop={9}
      role="button"
      onPress={onPress}
      style={[styles.box, canClear && styles.withClear, startDisabled && styles.disabled]}
    >
      <FittingText style={children ? styles.text : styles.name}>
        {writtenDay(children) || name}
      </FittingText>
      {canClear && (
        <Touchable hitSlop={10} onPress={onClear} testID="date-clear">
          <IconFont name="ic_clear" size={14} color={colors.qk_tertiaryInfoColor} />
        </Touchable>
      )}
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      width: 106,
      height: 26,
      marginHorizontal: 7,
      paddingHorizontal: 10,
      borderRadius: 4,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    withClear: { paddingRight: 5 },
    disabled: { backgroundColor: colors.qk_tertiaryBackgroundColor },
    text: { ...text.body, flexShrink: 1, color: colors.qk_primaryInfoColor },
    name: { ...text.note, flexShrink: 1 },
  });
}
