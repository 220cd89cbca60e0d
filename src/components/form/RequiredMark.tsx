import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

/** Stands in the margin of a field's name, so that all names begin below each other. */
export function RequiredMark() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <Text style={styles.mark}>*</Text>;
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    mark: {
      ...texts(theme).body,
      position: 'absolute',
      right: '100%',
      paddingRight: 3,
      color: theme.colors.qk_redColor,
    },
  });
}
