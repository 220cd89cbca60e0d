import { type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { t } from '../../core/texts/i18n';
import { numberKeyboard } from '../../platform/numberKeyboard';

interface Props {
  /** Picks one of `options`, or asks for a number. */
  type: 'choice' | 'num';
  optionTitle: string;
  showValue: string;
  options?: { key: number | string; title: string }[];
  defaultValue?: string;
  allowNegative?: boolean;
  /** Says why a number can't be taken. */
  findFault?: (text: string) => string | undefined;
  onValueChange: (value: number | string) => void;
  style?: StyleProp<ViewStyle>;
}

/** A value that a tap changes. */
export function EditRegion(props: Props) {
  const { type, optionTitle, showValue, options = [], allowNegative, onValueChange } = props;
  const styles = withPropsStyles(useTheme(), getStyles);

  const choose = () =>
    ActionSheet.showActionSheetWithOptions(
      { title: optionTitle, options: options.map(({ title }) => title) },
      (index) => onValueChange(options[index].key),
    );

  const enter = () =>
    PromptInputDialog.show({
      title: optionTitle,
      defaultText: props.defaultValue,
      allowNegative,
      keyboardType: allowNegative ? numberKeyboard : 'numeric',
      noDismissWhenCheckFail: true,
      findFault: props.findFault,
      onConfirm(text) {
        const isFitting = NumberUtl.isNumber(text) && (allowNegative || Number(text) >= 0);
        if (isFitting) onValueChange(text);
        else Toast.show(t('pleaseInputNumber'));
        return isFitting;
      },
    });

  return (
    <DebouncedTouchable
      hitSlop={6}
      style={[styles.region, props.style]}
      accessibilityRole="button"
      accessibilityLabel={`${optionTitle} ${showValue}`}
      onPress={type === 'choice' ? choose : enter}
    >
      <Text style={styles.text} numberOfLines={1}>
        {showValue || t('pleaseSelect')}
      </Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    region: {
      height: 32,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 6,
      borderRadius: 4,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    text: { ...texts(theme).body, color: colors.qk_primaryColor },
  });
}
