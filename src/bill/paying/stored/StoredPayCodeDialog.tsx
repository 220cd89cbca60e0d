import { observer } from 'mobx-react-lite';
import { useContext, useEffect, useState } from 'react';
import { StyleSheet, Text, TextInput, TouchableOpacity, View } from 'react-native';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { plainField } from '../../../components/form/plainField';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { BackPress } from '../../../components/popup/BackPress';
import { PopupContext } from '../../../components/popup/ModalContainer';
import { PopupHost } from '../../../components/popup/PopupHost';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { receiverOf, StoredPayCodeState } from './StoredPayCodeState';

interface Props {
  /** Who got the code. */
  mobile: string;
  /** Where it is, if no message brings it. */
  note?: string;
  /** What the customer agrees to. */
  subTitle: string;
  onSendVerifyCode: () => Promise<unknown>;
  /** A rejection is shown, and another code may be typed. */
  onConfirm: (code: string) => Promise<unknown>;
}

const Dialog = observer(function StoredPayCodeDialog(props: Props) {
  const { mobile, note, subTitle, onSendVerifyCode, onConfirm } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const [state] = useState(() => new StoredPayCodeState());
  useEffect(() => () => state.stop(), [state]);

  async function commit() {
    if (await state.commit(onConfirm)) popup.close();
  }

  return (
    <View style={styles.box}>
      {state.isCommitting ? <BackPress /> : null}
      <Text style={styles.title}>{t('storedPayCodeTitle')}</Text>
      <Touchable
        style={styles.close}
        hitSlop={10}
        disabled={state.isCommitting}
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        onPress={() => popup.close()}
      >
        <IconFont name="ic_close" size={16} color={colors.qk_tertiaryInfoColor} />
      </Touchable>
      <Text style={styles.amount}>{subTitle}</Text>
      <Text style={styles.mobile}>{note ?? t('codeSentTo', { mobile: receiverOf(mobile) })}</Text>
      <TextInput
        autoFocus
        style={[styles.input, state.errMessage !== '' && styles.wrong]}
        accessibilityLabel={t('storedPayCodeTitle')}
        value={state.code}
        editable={!state.isCommitting}
        keyboardType="number-pad"
        textContentType="oneTimeCode"
        selectionColor={colors.qk_primaryColor}
        onChangeText={(text) => {
          state.setCode(text);
          // The last digit is the confirmation.
          commit();
        }}
        onSubmitEditing={commit}
      />
      <Text style={styles.error}>{state.errMessage}</Text>
      <ConfirmButton
        text={t('confirmPayment')}
        disabled={!state.enableCommit || state.isCommitting}
        onPress={commit}
      />
      <TouchableOpacity
        style={styles.resend}
        disabled={!state.enableSend}
        accessibilityRole="button"
        onPress={() => state.send(onSendVerifyCode)}
      >
        <Text style={[styles.resendText, !state.enableSend && styles.disabled]}>
          {state.sendBtnTitle}
        </Text>
      </TouchableOpacity>
    </View>
  );
});

/** Asks for the code with which a customer lets his stored money pay. */
export const StoredPayCodeDialog = {
  /** Settles when the dialog has gone. */
  show(props: Props): Promise<void> {
    return new Promise((resolve) => {
      PopupHost.show(<Dialog {...props} />, { maskClosable: false, onModalDidHidden: resolve });
    });
  },
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      width: 315,
      maxWidth: '100%',
      padding: 20,
      borderRadius: 14,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.amount, fontWeight: '600', textAlign: 'center' },
    close: { position: 'absolute', top: 16, right: 16 },
    amount: {
      ...text.name,
      marginTop: 14,
      textAlign: 'center',
      fontWeight: '600',
    },
    mobile: { ...text.note, marginTop: 6, textAlign: 'center' },
    input: {
      ...plainField,
      height: 56,
      marginTop: 16,
      // The space after the last digit would push them off the middle.
      paddingLeft: 16,
      letterSpacing: 16,
      fontSize: ScreenScale.fontSize(28),
      textAlign: 'center',
      borderRadius: 8,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
      color: colors.qk_primaryInfoColor,
    },
    wrong: { borderColor: colors.qk_redColor },
    error: {
      ...text.note,
      minHeight: 20,
      marginTop: 6,
      marginBottom: 10,
      textAlign: 'center',
      color: colors.qk_redColor,
    },
    resend: { marginTop: 14, alignItems: 'center' },
    resendText: { ...text.body, color: colors.qk_primaryColor },
    disabled: { color: colors.qk_quaternaryInfoColor },
  });
}
