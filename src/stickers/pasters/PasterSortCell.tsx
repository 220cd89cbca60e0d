/*
 * Draws a row for one function: toggle, icon, name and whatever the caller puts at the end. It
 * keeps no state; the caller says whether the function is added.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { FunctionToggle } from '../FunctionToggle';
import { FunctionIcon } from '../package/FunctionIcon';
import type { PasterType } from '../stickerFunctions';

interface Props {
  type: PasterType;
  isAdded: boolean;
  /**
   * Gets the type in both states, so the caller passes the adding or the removing function to
   * match isAdded.
   */
  onPress: (type: PasterType) => void;
  children?: ReactNode;
}

/** A function that a sticker has or can have; its mark adds it or takes it away. */
export function PasterSortCell({ type, isAdded, onPress, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // A type "x" is looked up as "sticker_x", so each type needs a text of that form. The const
  // assertion keeps the exact key for the type check.
  const name = t(`sticker_${type}` as const);
  return (
    <View style={styles.row}>
      <FunctionToggle name={name} isAdded={isAdded} onPress={() => onPress(type)} />
      <FunctionIcon type={type} size={28} />
      <Text style={styles.name} numberOfLines={1}>
        {name}
      </Text>
      {children}
    </View>
  );
}

function getStyles(theme: Theme) {
  // The name takes the width left over, which pushes the children to the right edge.
  return StyleSheet.create({
    row: {
      height: 52,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 20,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    name: { ...texts(theme).value, flex: 1 },
  });
}
