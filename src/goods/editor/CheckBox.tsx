import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle } from 'react-native';
import { Tick } from '../../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';

interface Props {
  /** Without it only the children are there. */
  isEditing?: boolean;
  checked: boolean;
  /** It stays ticked. */
  disable?: boolean;
  onChange: (checked: boolean) => void;
  iconPosition?: 'left' | 'right';
  style?: StyleProp<ViewStyle>;
  /** What the tick is about, for those who can't see the row. */
  label?: string;
  children: ReactNode;
}

/** A row that can be ticked while somebody chooses among rows. */
export function CheckBox(props: Props) {
  const { isEditing, checked, disable, onChange, iconPosition = 'left', style, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!isEditing) return <View style={style}>{children}</View>;
  const isTicked = disable || checked;
  const box = (
    <View style={styles.box}>
      <Tick isOn={isTicked} isFixed={disable} />
    </View>
  );
  return (
    <TouchableOpacity
      style={[styles.row, style]}
      disabled={disable}
      accessibilityRole="checkbox"
      accessibilityLabel={props.label}
      aria-checked={isTicked}
      aria-disabled={disable}
      onPress={() => onChange(!checked)}
    >
      {iconPosition === 'left' && box}
      <View style={styles.content} pointerEvents="none">
        {children}
      </View>
      {iconPosition !== 'left' && box}
    </TouchableOpacity>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    box: { width: 44, alignItems: 'center' },
    content: { flex: 1 },
  });
}
