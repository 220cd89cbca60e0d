/*
 * Draws a one-row bar with a title that takes the free width and, when buttonTitle is given, an
 * outlined button at its end. It holds no state: the caller decides when the bar is shown and what
 * a press leads to.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  title: string;
  /**
   * Left out, no button is drawn and onPress is never called.
   */
  buttonTitle?: string;
  onPress?: () => void;
}

const hitSlop = { left: 20, top: 10, bottom: 10 };

/** Says above a list what waits, with a way there. */
export function AlertTip({ title, buttonTitle, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.bar}>
      <Text style={styles.title} numberOfLines={2}>
        {title}
      </Text>
      {buttonTitle ? (
        <Touchable hitSlop={hitSlop} accessibilityRole="button" onPress={onPress}>
          <Text style={styles.button}>{buttonTitle}</Text>
        </Touchable>
      ) : null}
    </View>
  );
}

/**
 * flex: 1 on the title makes a long text wrap inside its own share of the row, cut after two
 * lines, instead of pushing the button out.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      minHeight: 30,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      marginTop: 8,
      marginHorizontal: 10,
      paddingHorizontal: 12,
      paddingVertical: 5,
      borderRadius: 8,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.note, flex: 1, color: colors.qk_orangeColor },
    button: {
      ...text.caption,
      paddingHorizontal: 10,
      paddingVertical: 2,
      borderWidth: 1,
      borderRadius: 10,
      borderColor: colors.qk_orangeColor,
      color: colors.qk_orangeColor,
    },
  });
}
