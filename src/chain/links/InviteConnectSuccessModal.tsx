/*
 * Shows a success message with a single button and then goes on to the caller's next step. The
 * texts and that step come in through `show`, so nothing here depends on the kind of connection.
 * The button and the back key share one path, which means that going back also leads on to the
 * next step.
 */
import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { IconFont } from '../../components/icons/IconFont';
import { BackPress } from '../../components/popup/BackPress';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  title: string;
  /** What is there now, or what comes next. */
  note: string;
  /**
   * The label of the only button, so it should name what `outerClose` does.
   */
  action: string;
  /** Goes on once it is closed. */
  outerClose: () => void;
}

function Content({ title, note, action, outerClose }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { colors } = useTheme();
  const popup = useContext(PopupContext);
  // `outerClose` waits until the popup has closed, because it may navigate to another screen.
  const close = () => popup.close().then(outerClose);
  return (
    <View style={styles.box}>
      <BackPress onBack={close} />
      <IconFont name="ic_success" size={48} color={colors.qk_greenColor} />
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.note}>{note}</Text>
      <ConfirmButton style={styles.button} text={action} onClick={close} />
    </View>
  );
}

/** Tells the owner that he is connected. */
export const InviteConnectSuccessModal = {
  // With the mask inactive, a tap beside the box can't skip `outerClose`.
  show: (props: Props) => PopupHost.show(<Content {...props} />, { maskClosable: false }),
};

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      width: 300,
      maxWidth: '100%',
      alignItems: 'center',
      gap: 12,
      padding: 24,
      borderRadius: 14,
      backgroundColor: theme.colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, textAlign: 'center' },
    note: { ...text.body, textAlign: 'center' },
    button: { alignSelf: 'stretch', marginTop: 8 },
  });
}
