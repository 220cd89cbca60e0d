/*
 * Shows a card with one field per input and hands all the texts to the caller at once. Pressing
 * the confirm button or submitting from any field runs the same `handleConfirm`, which waits for
 * `onConfirm` and then closes the dialog or makes it usable again. Cancelling only closes it,
 * without telling the caller.
 */
import { useContext, useState } from 'react';
import { type KeyboardTypeOptions, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { SecretTextInput } from '../form/SecretTextInput';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { PopupContext } from './ModalContainer';
import { PopupHost } from './PopupHost';

interface Input {
  /**
   * The placeholder and also the React key of the field, so the hints of one dialog have to
   * differ.
   */
  hint: string;
  keyboardType?: KeyboardTypeOptions;
  /** The text that it begins with. */
  value?: string;
  /** Shows what is typed. */
  isPlain?: boolean;
}

interface Options {
  title: string;
  message?: string;
  /** From top to bottom. */
  options: Input[];
  /** `false` leaves it to `onConfirm` to close the dialog. */
  closeWhenConfirm?: boolean;
  isAutoFocusFirstInput?: boolean;
  /**
   * Gets the texts in the order of `options`, untrimmed and unchecked. Until its promise resolves,
   * the dialog stays busy. `resetValue` brings back the texts that the fields began with, which
   * need not be empty.
   */
  onConfirm: (values: string[], close: () => void, controls: { resetValue: () => void }) => unknown;
}

/** Asks for one or several passwords at once. */
export const MultiInputDialog = {
  // A tap beside the card would throw away what was typed, so it does nothing; the back button
  // still closes the dialog.
  show: (options: Options) => PopupHost.show(<Dialog {...options} />, { maskClosable: false }),
};

function Dialog(props: Options) {
  const { title, message, options, closeWhenConfirm = true, isAutoFocusFirstInput } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const first = options.map(({ value = '' }) => value);
  // One text per input, at the same index. Typing replaces one place in a copy: `['a',
  // 'b'].with(1, 'c')` gives `['a', 'c']`. `first` is thus never changed, and `resetValue` can set
  // it again.
  const [values, setValues] = useState(first);
  const [isBusy, setIsBusy] = useState(false);

  async function handleConfirm() {
    // Fields can submit as well as the button, so a second attempt may come while the first is
    // still running.
    if (isBusy) return;
    setIsBusy(true);
    await props.onConfirm(values, popup.close, { resetValue: () => setValues(first) });
    // When it closes, it stays busy, so that submitting during the closing animation doesn't
    // confirm twice. An `onConfirm` that has already called `close` does no harm: the container
    // returns the same promise for a second call.
    if (closeWhenConfirm) popup.close();
    else setIsBusy(false);
  }

  return (
    <View style={styles.card}>
      <Text style={styles.title}>{title}</Text>
      {message ? <Text style={styles.message}>{message}</Text> : null}
      <View style={styles.inputs}>
        {options.map(({ hint, keyboardType, isPlain }, index) => (
          <SecretTextInput
            key={hint}
            secret={!isPlain}
            secretValue={values[index]}
            keyboardType={keyboardType}
            autoFocus={isAutoFocusFirstInput && index === 0}
            placeholder={hint}
            style={styles.input}
            onChangeText={(text) => setValues((now) => now.with(index, text))}
            onSubmitEditing={handleConfirm}
          />
        ))}
      </View>
      <View style={styles.buttons}>
        <TouchableOpacity style={styles.button} accessibilityRole="button" onPress={popup.close}>
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </TouchableOpacity>
        <TouchableOpacity
          style={[styles.button, styles.second]}
          accessibilityRole="button"
          onPress={handleConfirm}
        >
          <Text style={styles.confirm}>{t('confirm')}</Text>
        </TouchableOpacity>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // One colour for the frames of the fields, the line above the buttons and the one between them.
  const line = { borderColor: colors.qk_primaryBorderColor };
  return StyleSheet.create({
    card: {
      width: 270,
      maxWidth: '100%',
      borderRadius: 14,
      overflow: 'hidden',
      paddingTop: 20,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: {
      ...text.amount,
      fontWeight: '500',
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
    },
    message: {
      ...text.body,
      marginTop: 8,
      paddingHorizontal: 16,
      textAlign: 'center',
      color: colors.qk_tertiaryInfoColor,
    },
    inputs: { gap: 10, padding: 16 },
    input: {
      ...line,
      height: 44,
      paddingHorizontal: 10,
      borderRadius: 5,
      borderWidth: 1,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    buttons: { ...line, height: 44, flexDirection: 'row', borderTopWidth: 1 },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    second: { ...line, borderLeftWidth: 1 },
    cancel: { ...text.amount, color: colors.qk_tertiaryInfoColor },
    confirm: { ...text.amount, color: colors.qk_primaryColor },
  });
}
