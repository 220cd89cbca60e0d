import { useContext, useRef, useState } from 'react';
import {
  type KeyboardTypeOptions,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  TextInput,
  type TextStyle,
  View,
} from 'react-native';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { t } from '../../core/texts/i18n';
import { numberEntry } from '../../platform/numberEntry';
import { isNumberKeyboard } from '../../platform/numberKeyboard';
import { savePress, unlessRefused } from '../form/endEditing';
import { NumberInput } from '../form/NumberInput';
import { plainField } from '../form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { AppAlert } from './AppAlert';
import { BackPress } from './BackPress';
import { PopupContext } from './ModalContainer';
import { PopupHost } from './PopupHost';

export interface PromptConfig {
  title: string;
  subTitle?: string;
  subTitleStyle?: StyleProp<TextStyle>;
  hint?: string;
  defaultText?: string;
  /** One for numbers asks for a number, unless `isCode`. */
  keyboardType?: KeyboardTypeOptions;
  /** Digits that name something, such as a phone: nobody counts with them. */
  isCode?: boolean;
  maxLength?: number;
  /** Hides what is typed. */
  secureTextEntry?: boolean;
  allowNegative?: boolean;
  /** Keeps the prompt open when `onConfirm` gives false. */
  noDismissWhenCheckFail?: boolean;
  /** What the text comes to, beside the field. */
  note?: (text: string) => string;
  /** Says below the field why a text can't be taken. */
  findFault?: (text: string) => string | undefined;
  onConfirm: (text: string) => unknown;
  onCancel?: () => void;
}

function Prompt(props: PromptConfig) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const [text, setText] = useState(props.defaultText ?? '');
  const [fault, setFault] = useState<string>();
  const isAnswered = useRef(false);
  const isNumber = isNumberKeyboard(props.keyboardType) && !props.isCode;
  const Field = isNumber ? NumberInput : TextInput;

  function findFault() {
    const isRefused = props.allowNegative === false && NumberUtl.isNumber(text) && Number(text) < 0;
    return isRefused ? t('notAllowNegative') : props.findFault?.(text);
  }

  async function handleConfirm() {
    if (isAnswered.current) return;
    const found = findFault();
    setFault(found);
    if (found) return;
    isAnswered.current = true;
    try {
      const result = props.onConfirm(text);
      if (!props.noDismissWhenCheckFail || (await result) !== false) {
        popup.close();
        return;
      }
    } catch (error) {
      AppAlert.alert((error as Error).message);
    }
    isAnswered.current = false;
  }

  async function handleCancel() {
    if (isAnswered.current) return;
    isAnswered.current = true;
    await popup.close();
    props.onCancel?.();
  }

  return (
    <View style={styles.box}>
      <BackPress onBack={handleCancel} />
      <Text style={styles.title}>{props.title}</Text>
      {!!props.subTitle && (
        <Text style={[styles.subTitle, props.subTitleStyle]}>{props.subTitle}</Text>
      )}
      <Field
        autoFocus
        style={styles.input}
        value={text}
        onChangeText={setText}
        onSubmitEditing={handleConfirm}
        placeholder={props.hint}
        placeholderTextColor={colors.qk_quaternaryInfoColor}
        selectionColor={colors.qk_primaryColor}
        keyboardType={props.keyboardType}
        {...(isNumber && { canBeNegative: props.allowNegative !== false })}
        {...(props.isCode && numberEntry())}
        maxLength={props.maxLength}
        secureTextEntry={props.secureTextEntry}
      />
      {fault || props.note ? (
        <Text style={fault ? styles.fault : styles.note}>{fault ?? props.note?.(text)}</Text>
      ) : null}
      <View style={styles.buttons}>
        <Pressable role="button" style={styles.button} onPress={handleCancel}>
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </Pressable>
        <View style={styles.divider} />
        <Pressable
          role="button"
          style={styles.button}
          {...savePress}
          onPress={() => unlessRefused(handleConfirm)}
        >
          <Text style={styles.confirm}>{t('confirm')}</Text>
        </Pressable>
      </View>
    </View>
  );
}

/** Asks for one line of text above everything. */
export const PromptInputDialog = {
  show(config: PromptConfig): void {
    PopupHost.show(<Prompt {...config} />, { maskClosable: false });
  },
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const line = StyleSheet.hairlineWidth;
  const caption = { ...text.name, color: colors.qk_popBlue };
  const note = { ...text.caption, marginTop: -14, marginBottom: 14, marginHorizontal: 34 };
  return StyleSheet.create({
    box: {
      width: 300,
      maxWidth: '100%',
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: {
      ...text.heading,
      marginTop: 13,
      marginHorizontal: 20,
      textAlign: 'center',
    },
    subTitle: { ...text.caption, marginTop: 6, marginHorizontal: 20, textAlign: 'center' },
    input: {
      ...text.body,
      ...plainField,
      height: 38,
      marginHorizontal: 34,
      marginTop: 15,
      marginBottom: 20,
      paddingHorizontal: 10,
      borderWidth: 0.5,
      borderRadius: 4,
      borderColor: colors.qk_tertiaryInfoColor,
      color: colors.qk_primaryInfoColor,
    },
    note,
    fault: { ...note, color: colors.qk_redColor },
    buttons: {
      flexDirection: 'row',
      height: 45,
      borderTopWidth: line,
      borderTopColor: colors.qk_popBorderColor,
    },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    divider: { width: line, backgroundColor: colors.qk_popBorderColor },
    cancel: caption,
    confirm: { ...caption, fontWeight: '600' },
  });
}
