import { useContext, useRef, useState } from 'react';
import {
  type KeyboardTypeOptions,
  Pressable,
  StyleSheet,
  Text,
  TextInput,
  View,
} from 'react-native';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { t } from '../../core/texts/i18n';
import { keyboard } from '../../platform/keyboard';
import { isNumberKeyboard } from '../../platform/numberKeyboard';
import { savePress, unlessRefused } from '../form/endEditing';
import { NumberInput } from '../form/NumberInput';
import { plainField } from '../form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { PopupContext } from './ModalContainer';
import { PopupHost } from './PopupHost';
import { Toast } from './Toast';

interface Props {
  title: string;
  subTitle?: string;
  hint?: string;
  hint1?: string;
  maxLength?: number;
  maxLength1?: number;
  keyboardType?: KeyboardTypeOptions;
  keyboardType1?: KeyboardTypeOptions;
  defaultText?: string;
  defaultText1?: string;
  cancelText?: string;
  confirmText?: string;
  /** The first line may be a number below zero. */
  allowNegative?: boolean;
  onConfirm: (value: string, value1: string) => void;
  onCancel?: () => void;
}

/** Asks for two lines of text. */
export function InputDoubleLineDlg(props: Props) {
  const { title, subTitle, allowNegative, onConfirm, onCancel } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const [value, setValue] = useState(props.defaultText ?? '');
  const [value1, setValue1] = useState(props.defaultText1 ?? '');
  const isAnswered = useRef(false);

  function answer(report: () => void) {
    if (isAnswered.current) return;
    isAnswered.current = true;
    keyboard.dismiss();
    popup.close();
    report();
  }

  function confirm() {
    const isRefused = !allowNegative && NumberUtl.isNumber(value) && Number(value) < 0;
    if (isRefused) Toast.show(t('notAllowNegative'));
    else answer(() => onConfirm(value, value1));
  }

  return (
    <View style={styles.box}>
      <Text style={styles.title}>{title}</Text>
      {subTitle ? <Text style={styles.subTitle}>{subTitle}</Text> : null}
      <Line
        autoFocus
        value={value}
        hint={props.hint}
        maxLength={props.maxLength}
        keyboardType={props.keyboardType}
        onChange={setValue}
        onSubmit={confirm}
      />
      <Line
        value={value1}
        hint={props.hint1}
        maxLength={props.maxLength1}
        keyboardType={props.keyboardType1}
        onChange={setValue1}
        onSubmit={confirm}
      />
      <View style={styles.buttons}>
        <Pressable role="button" style={styles.button} onPress={() => answer(() => onCancel?.())}>
          <Text style={styles.cancel}>{props.cancelText ?? t('cancel')}</Text>
        </Pressable>
        <View style={styles.divider} />
        <Pressable
          role="button"
          style={styles.button}
          {...savePress}
          onPress={() => unlessRefused(confirm)}
        >
          <Text style={styles.confirm}>{props.confirmText ?? t('confirm')}</Text>
        </Pressable>
      </View>
    </View>
  );
}

interface LineProps {
  value: string;
  hint?: string;
  maxLength?: number;
  keyboardType?: KeyboardTypeOptions;
  autoFocus?: boolean;
  onChange: (text: string) => void;
  onSubmit: () => void;
}

function Line({ hint, onChange, onSubmit, ...input }: LineProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const Field = isNumberKeyboard(input.keyboardType) ? NumberInput : TextInput;
  return (
    <Field
      {...input}
      style={styles.input}
      autoCorrect={false}
      placeholder={hint}
      placeholderTextColor={colors.qk_quaternaryInfoColor}
      selectionColor={colors.qk_primaryColor}
      onChangeText={onChange}
      onSubmitEditing={onSubmit}
    />
  );
}

/** Shows the dialog above everything; a tap beside it doesn't close it. */
export const showCustomDoubleLineDlg = (props: Props) =>
  PopupHost.show(<InputDoubleLineDlg {...props} />, { maskClosable: false });

function getStyles(theme: Theme) {
  const { colors } = theme;
  const line = StyleSheet.hairlineWidth;
  const caption = { ...texts(theme).name, color: colors.qk_popBlue };
  return StyleSheet.create({
    box: {
      width: 300,
      maxWidth: '100%',
      paddingTop: 16,
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...texts(theme).heading, textAlign: 'center' },
    subTitle: { ...texts(theme).note, marginTop: 6, textAlign: 'center' },
    input: {
      ...texts(theme).value,
      height: 44,
      marginTop: 12,
      marginHorizontal: 20,
      ...plainField,
      paddingHorizontal: 10,
      borderRadius: 6,
      backgroundColor: colors.qk_tertiarySeparatorColor,
    },
    buttons: {
      height: 45,
      marginTop: 16,
      flexDirection: 'row',
      borderTopWidth: line,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    divider: { width: line, backgroundColor: colors.qk_primaryBorderColor },
    cancel: { ...caption, color: colors.qk_secondaryInfoColor },
    confirm: caption,
  });
}
