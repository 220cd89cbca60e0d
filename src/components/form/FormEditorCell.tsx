import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  type KeyboardTypeOptions,
  type StyleProp,
  StyleSheet,
  Text,
  TextInput,
  type TextStyle,
  View,
} from 'react-native';
import { useDuoDisplay } from '../../duo/useDuoDisplay';
import { isNumberKeyboard, numberKeyboard } from '../../platform/numberKeyboard';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { ClearButton } from './ClearButton';
import { FieldEdit, type FieldEditProps, isNumeric } from './FieldEdit';
import { FormEditorBaseCell1, type FormRowProps } from './FormEditorBaseCell1';
import { labelText } from './Label';
import { NumberInput } from './NumberInput';
import { plainField } from './plainField';

export interface FormEditorCellProps extends Omit<FormRowProps, 'children'>, FieldEditProps {
  valSubfixStyle?: StyleProp<TextStyle>;
  /** The row grows with its text. */
  autoHeight?: boolean;
  readOnly?: boolean;
  /** A number takes a minus, unless this is false. */
  negativeEnable?: boolean;
  onlyInteger?: boolean;
  /** It counts goods, which may be weighed. */
  isQuantity?: boolean;
  /** An empty row that can only be read shows its placeholder as well. */
  showDefaultValue?: boolean;
  keyboardType?: KeyboardTypeOptions;
  /** What the form expects instead of its value, which stays as it was typed. */
  fault?: string;
  maxLength?: number;
  secureTextEntry?: boolean;
  inputRef?: (field: TextInput | null) => void;
}

/** The row of forms: a title and a text to type in, a choice to tap, or a value to read. */
export function FormEditorCell(props: FormEditorCellProps) {
  const { value, type, valSubfix, onPress, editable = true, readOnly, placeholder } = props;
  if (!onPress && !readOnly && editable) return <EditableCell {...props} />;
  const text = labelText(value, type);
  // A row that ends in nothing looks as if it were still loading.
  const nothing = readOnly && !props.accessoryView ? '—' : undefined;
  const row = (
    <FormEditorBaseCell1
      {...props}
      value={text && valSubfix ? text + valSubfix : text}
      placeholder={onPress || props.showDefaultValue ? placeholder : nothing}
      editable={Boolean(onPress)}
    />
  );
  return props.fault ? <WithFault fault={props.fault}>{row}</WithFault> : row;
}

function WithFault({ fault, children }: { fault?: string; children: ReactNode }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.cell}>
      {children}
      {fault ? <Text style={styles.error}>{fault}</Text> : null}
    </View>
  );
}

/** What a line may have where nothing else is said. */
const LONGEST_LINE = 200;

const EditableCell = observer(function EditableCell(props: FormEditorCellProps) {
  const { type, value, valSubfix, autoHeight } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [contentHeight, setContentHeight] = useState(0);
  const { isDuoDevice } = useDuoDisplay();
  const field = useRef<TextInput>(null);
  const [edit] = useState(() => new FieldEdit(props));
  useLayoutEffect(() => {
    edit.props = props;
    edit.isDuoDevice = isDuoDevice;
  });
  useLayoutEffect(() => edit.follow(value), [edit, value]);
  useEffect(() => () => edit.leave(), [edit]);
  const isEmpty = edit.text === '';
  const fault = edit.refusal?.errorMessage ?? edit.notTaken ?? props.fault;
  const keyboardType = props.keyboardType ?? keyboardOf(props);
  const isNumber = isNumeric(type) || isNumberKeyboard(keyboardType);
  const Field = isNumber ? NumberInput : TextInput;
  const kind = {
    isWhole: props.onlyInteger,
    isQuantity: props.isQuantity,
    canBeNegative: props.negativeEnable !== false,
    isAmount: isNumeric(type),
    // Shares have their unit behind them.
    isMoney: isNumeric(type) && !valSubfix,
  };

  const focus = () => field.current?.focus();

  return (
    <WithFault fault={fault}>
      <FormEditorBaseCell1
        {...props}
        itemStyle={[styles.row, props.itemStyle]}
        onTitlePress={focus}
      >
        <Field
          ref={(input: TextInput | null) => {
            field.current = input;
            props.inputRef?.(input);
          }}
          style={[
            styles.input,
            isNumeric(type) && !isEmpty && styles.number,
            autoHeight && { height: Math.max(44, contentHeight) },
            !isEmpty && props.valueStyle,
          ]}
          accessibilityLabel={props.title}
          value={edit.text}
          placeholder={props.placeholder}
          placeholderTextColor={props.placeholderTextColor ?? colors.qk_quaternaryInfoColor}
          selectionColor={colors.qk_primaryColor}
          keyboardType={keyboardType}
          {...(isNumber && kind)}
          maxLength={props.maxLength ?? (isNumber || autoHeight ? undefined : LONGEST_LINE)}
          multiline={autoHeight}
          secureTextEntry={props.secureTextEntry}
          onContentSizeChange={(event) => setContentHeight(event.nativeEvent.contentSize.height)}
          onChangeText={(text) => edit.change(text)}
          onFocus={() => edit.begin()}
          onBlur={() => edit.finish()}
        />
        {valSubfix && !isEmpty ? (
          <Text style={[styles.unit, props.valSubfixStyle]} onPress={focus}>
            {valSubfix}
          </Text>
        ) : null}
        {/* A number is replaced by typing; this would only push it from under the finger. */}
        {edit.isEditing && !isEmpty && !isNumber ? (
          <ClearButton style={styles.clear} onPress={() => edit.change('')} />
        ) : null}
      </FormEditorBaseCell1>
    </WithFault>
  );
});

function keyboardOf({ type, negativeEnable }: FormEditorCellProps): KeyboardTypeOptions {
  if (type === 'phone') return 'phone-pad';
  if (!isNumeric(type)) return 'default';
  return negativeEnable ? numberKeyboard : 'numeric';
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const roles = texts(theme);
  return StyleSheet.create({
    cell: { backgroundColor: colors.qk_secondaryBackgroundColor },
    row: { paddingVertical: 0 },
    input: {
      ...roles.value,
      flex: 1,
      minWidth: 60,
      height: 44,
      ...plainField,
      textAlign: 'right',
      textAlignVertical: 'center',
    },
    number: { ...roles.amount, ...plainField },
    unit: { ...roles.body, marginLeft: 4, color: colors.qk_tertiaryInfoColor },
    clear: { marginLeft: 10 },
    error: {
      ...roles.caption,
      marginBottom: 5,
      paddingRight: 16,
      textAlign: 'right',
      color: colors.qk_redColor,
    },
  });
}
