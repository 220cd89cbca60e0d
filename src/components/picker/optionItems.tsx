/*
 * Draws one selectable option, as a radio button or a checkbox, from the status its caller passes
 * in. Two thin memoized wrappers fix the role and the icon set, and a shared component does the
 * rest. The item keeps no state: a tap hands the value and the current status to the caller, who
 * has to pass a new status back before the picture changes. Colours come from the kit theme and
 * the app theme, so an option follows a theme change.
 */
import { memo, type ReactNode } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { keyboard } from '../../platform/keyboard';
import {
  IconCheckboxChecked,
  IconCheckboxHalfchecked,
  IconCheckboxUnchecked,
  IconRadioChecked,
  IconRadioUnchecked,
} from '../icons/lineIcons';
import { kitTheme } from '../theme/kitTheme';
import { ScreenScale } from '../theme/ScreenScale';
import { useTheme, withPropsStyles } from '../theme/ThemeKit';

export type OptionValue = string | number;
export type OptionStatus = 'checked' | 'unchecked' | 'halfchecked';

export interface Option {
  label: ReactNode;
  value: OptionValue;
}

export interface OptionItemProps extends Option {
  status?: OptionStatus;
  size?: number;
  /** "list" takes the whole width of the line. */
  mode?: 'list' | (string & {});
  disabled?: boolean;
  isLast?: boolean;
  itemStyle?: StyleProp<ViewStyle>;
  labelStyle?: StyleProp<TextStyle>;
  /** Gets the status before the tap. */
  onChange?: (value: OptionValue, status: OptionStatus) => void;
  activeOpacity?: number;
}

/**
 * Keyed by the same three statuses as the checkbox icons, so one lookup serves both kinds. A radio
 * button has no half state to draw, so halfchecked shows the checked icon.
 */
const radioIcons = {
  checked: IconRadioChecked,
  halfchecked: IconRadioChecked,
  unchecked: IconRadioUnchecked,
};
const checkboxIcons = {
  checked: IconCheckboxChecked,
  halfchecked: IconCheckboxHalfchecked,
  unchecked: IconCheckboxUnchecked,
};

interface Kind {
  role: 'radio' | 'checkbox';
  icons: typeof radioIcons;
}

function OptionItem({ role, icons, ...props }: OptionItemProps & Kind) {
  const { label, value, status = 'unchecked', disabled = false, isLast = false } = props;
  const theme = useTheme();
  const kit = withPropsStyles(theme, kitTheme);
  const Icon = icons[status];
  // Halfchecked counts as checked for the colour; a disabled option overrides both colours below.
  const ownColor = status === 'unchecked' ? kit.uncheck_color : kit.check_color;
  const style = [
    styles.item,
    !isLast && styles.notLast,
    props.mode === 'list' && styles.fullWidth,
    props.itemStyle,
  ];
  const content = (
    <>
      <Icon size={props.size} color={disabled ? kit.check_color_disabled : ownColor} />
      {typeof label === 'string' ? (
        <Text
          style={[
            styles.label,
            { color: disabled ? kit.color_text_disabled : theme.colors.qk_primaryInfoColor },
            props.labelStyle,
          ]}
        >
          {label}
        </Text>
      ) : (
        label
      )}
    </>
  );
  // ARIA calls the half state "mixed"; the other two statuses become true or false.
  const checked = status === 'halfchecked' ? 'mixed' : status === 'checked';
  // A disabled option is a plain view without a press handler, so a tap can't reach onChange.
  if (disabled) {
    return (
      <View role={role} aria-checked={checked} aria-disabled style={style}>
        {content}
      </View>
    );
  }
  return (
    <TouchableOpacity
      role={role}
      aria-checked={checked}
      activeOpacity={props.activeOpacity}
      style={style}
      onPress={() => {
        keyboard.dismiss();
        // Passes the status from before the tap, so unchecked means that the user wants it
        // checked.
        props.onChange?.(value, status);
      }}
    >
      {content}
    </TouchableOpacity>
  );
}

export const RadioItem = memo((props: OptionItemProps) => (
  <OptionItem role="radio" icons={radioIcons} {...props} />
));
export const CheckboxItem = memo((props: OptionItemProps) => (
  <OptionItem role="checkbox" icons={checkboxIcons} {...props} />
));

const styles = StyleSheet.create({
  item: { flexDirection: 'row', alignItems: 'center', paddingVertical: 6 },
  notLast: { marginRight: 8 },
  fullWidth: { width: '100%' },
  label: { marginLeft: 4, fontSize: ScreenScale.fontSize(15) },
});
