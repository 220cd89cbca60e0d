import { useContext, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { SecretTextInput } from '../../components/form/SecretTextInput';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { GuideDialog } from './GuideDialog';

interface Input {
  hint: string;
}

interface Options {
  title: string;
  /** Message, account and ending make one sentence. */
  message: string;
  account: string;
  messageEnd: string;
  options: Input[];
  closeWhenConfirm?: boolean;
  onConfirm: (values: string[], close: () => void, input: { resetValue: () => void }) => void;
  onCancel?: () => void;
}

/** Asks for the password of an account before something that its owner alone may do. */
export const PasswordConfirmDialog = {
  show(options: Options) {
    return PopupHost.show(<PasswordConfirm {...options} />, { maskClosable: false });
  },
};

function PasswordConfirm(props: Options) {
  const { title, message, account, messageEnd, options, closeWhenConfirm = true } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const empty = options.map(() => '');
  const [values, setValues] = useState(empty);

  function handleConfirm() {
    if (closeWhenConfirm) popup.close();
    props.onConfirm(values, popup.close, { resetValue: () => setValues(empty) });
  }

  return (
    <GuideDialog
      icon="ic_lock"
      title={title}
      confirmText={t('confirm')}
      cancelText={t('cancel')}
      onConfirm={handleConfirm}
      onCancel={async () => {
        await popup.close();
        props.onCancel?.();
      }}
    >
      <Text style={styles.message}>
        {message}
        <Text style={{ color: colors.qk_primaryInfoColor }}> {account} </Text>
        {messageEnd}
      </Text>
      {options.map(({ hint }, index) => (
        <SecretTextInput
          key={hint}
          secret
          secretValue={values[index]}
          autoFocus={index === 0}
          placeholder={hint}
          style={styles.input}
          onChangeText={(text) =>
            setValues(values.map((value, at) => (at === index ? text : value)))
          }
          onSubmitEditing={handleConfirm}
        />
      ))}
    </GuideDialog>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    message: {
      ...text.body,
      textAlign: 'center',
      color: colors.qk_tertiaryInfoColor,
    },
    input: {
      width: '100%',
      marginTop: 16,
      paddingHorizontal: 12,
      borderRadius: 10,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
  });
}
