import { observer } from 'mobx-react-lite';
import { type Ref, useLayoutEffect, useReducer, useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  type TextInput,
  type TextInputProps,
  type TextStyle,
} from 'react-native';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { t } from '../../core/texts/i18n';
import { numberKeyboard } from '../../platform/numberKeyboard';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { FieldEdit, type FieldEditProps } from './FieldEdit';
import { NumberInput } from './NumberInput';
import { fixNumber } from './numberRules';
import { plainField } from './plainField';

export interface NumberFieldProps extends Pick<TextInputProps, 'editable' | 'testID'> {
  /** Names the field to those who don't see it, and in the bar above the keyboard. */
  title: string;
  value?: number;
  /** Gets a changed number when editing ends. By an error it refuses the number. */
  onChange: (value: number) => unknown;
  /** Hears of each number on the way, for a sum beside the field. */
  onType?: (value: number) => void;
  /** What was typed is taken away again. */
  onClear?: () => void;
  negativeEnable?: boolean;
  onlyInteger?: boolean;
  isMoney?: boolean;
  /** Of what it counts, where the page knows it. */
  unit?: string;
  /** An emptied field stands for 0; otherwise it gets its number back. */
  emptyToZero?: boolean;
  /** Typing what it shows says something, too: it stands for several numbers, or changes by itself. */
  takesSame?: boolean;
  /** It is empty when one begins to type. Left so, it has its number back. */
  beginsEmpty?: boolean;
  placeholder?: string;
  onFocus?: () => void;
  onBlur?: () => void;
  /** Enter was pressed, and what was typed is taken over. */
  onSubmitEditing?: () => void;
  style?: StyleProp<TextStyle>;
  ref?: Ref<TextInput>;
}

/** An underlined number to type over; one that may not be changed is plain text. */
export const NumberField = observer(function NumberField(props: NumberFieldProps) {
  const {
    title,
    value,
    onChange,
    negativeEnable = false,
    onlyInteger,
    isMoney,
    unit,
    emptyToZero,
    takesSame,
  } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);

  const editProps: FieldEditProps = {
    title,
    value,
    type: 'num',
    isMoney,
    clearTextOnFocus: props.beginsEmpty,
    // The bar above the keyboard says what an empty field is for.
    placeholder: title,
    onValueChangeCheck: (text) => (NumberUtl.isNumber(text) ? null : t('pleaseInputNumber')),
    async onValueChange(text) {
      const typed = Number(text);
      const isLeft = takesSame
        ? !text && value === undefined
        : text === String(value ?? '') || typed === value;
      if (isLeft || (!text && !emptyToZero)) return edit.follow(value);
      edit.follow(fixNumber(text));
      try {
        await onChange(typed);
      } catch (error) {
        return { errorMessage: (error as Error).message, echoValue: value ?? '' };
      } finally {
        endEntry();
      }
    },
  };
  const [edit] = useState(() => new FieldEdit(editProps));
  const [entries, endEntry] = useReducer((count: number) => count + 1, 0);
  useLayoutEffect(() => {
    edit.props = editProps;
  });
  // An entry may come to what was there before: the field shows that, not what was typed.
  // biome-ignore lint/correctness/useExhaustiveDependencies: every entry counts
  useLayoutEffect(() => edit.follow(value), [edit, value, entries]);

  function begin() {
    edit.begin();
    props.onFocus?.();
  }

  function change(text: string) {
    edit.change(text);
    if (NumberUtl.isNumber(text) || (!text && emptyToZero)) props.onType?.(Number(text));
    else if (!text) props.onClear?.();
  }

  /** The next field may show what was typed here: it gets the focus when it does. */
  async function submit() {
    edit.finish();
    await undefined;
    props.onSubmitEditing?.();
  }

  return (
    <NumberInput
      ref={props.ref}
      testID={props.testID}
      style={[styles.input, props.style, props.editable === false && styles.fixed]}
      accessibilityLabel={title}
      value={edit.text}
      placeholder={props.placeholder}
      placeholderTextColor={colors.qk_quaternaryInfoColor}
      selectionColor={colors.qk_primaryColor}
      keyboardType={negativeEnable ? numberKeyboard : 'numeric'}
      isWhole={onlyInteger}
      canBeNegative={negativeEnable}
      isQuantity={!isMoney && !onlyInteger}
      unit={unit}
      isAmount
      isMoney={isMoney}
      editable={props.editable}
      onChangeText={change}
      onFocus={begin}
      onBlur={() => {
        edit.finish();
        props.onBlur?.();
      }}
      onSubmitEditing={submit}
      returnKeyType={props.onSubmitEditing && 'next'}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    input: {
      ...text.body,
      minWidth: 40,
      height: 32,
      ...plainField,
      textAlign: 'center',
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
      borderBottomWidth: StyleSheet.hairlineWidth * 2,
      borderBottomColor: colors.qk_secondaryButtonBorderColor,
    },
    fixed: { fontWeight: 'normal', color: colors.qk_secondaryInfoColor, borderBottomWidth: 0 },
  });
}
