import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  text?: string;
  isShowCalender: boolean;
  onDateClick?: () => void;
}

/** The days that the figures are about. */
export function DateShowView({ text = '', isShowCalender, onDateClick }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable
      hitSlop={6}
      role="button"
      aria-expanded={isShowCalender}
      style={styles.pill}
      onPress={onDateClick}
    >
      <IconFont name="ic_calendar" size={15} color={colors.qk_tertiaryInfoColor} />
      <Text style={styles.text}>{text}</Text>
      <IconFont
        name={isShowCalender ? 'ic_arrow_10_up' : 'ic_arrow_10_down'}
        size={10}
        color={colors.qk_tertiaryInfoColor}
      />
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    pill: {
      height: 32,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 12,
      borderRadius: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: { ...text.body, fontWeight: '500', color: colors.qk_primaryInfoColor },
  });
}
