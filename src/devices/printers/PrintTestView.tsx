/*
 * Shows a popup that offers a test print for one template and turns the end of that popup into a
 * promise. `show` mounts the dialog through the popup host and resolves when the host reports it
 * hidden, so a caller can await it before going on. Inside, cancel closes the popup straight away,
 * while print closes it only after the print action has answered with success. Both ways resolve
 * without a value, so the caller can't tell from the promise whether anything was printed.
 */
import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { Touchable } from '../../components/form/Touchable';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ShopTemplate } from '../../print/Print3TemplateManager';
import { ConnectType } from '../../print/PrintTemplate';
import { sceneLabel } from '../../print/settings/sceneLabel';
import { templateActions } from '../../print/settings/templateActions';

interface Props {
  /**
   * Decides what is printed as well as which code and tip the dialog shows.
   */
  template: ShopTemplate;
  /** What the phone asks for when it meets a Bluetooth printer for the first time. */
  btPassword?: string;
}

/** Offers a first paper from a printer that was just set up. */
export const PrintTestView = {
  /** Settles when the user has done with it. */
  show: (props: Props) =>
    new Promise<void>((resolve) => {
      // The arrow drops whatever the host may pass to its callback, so the promise stays free of a
      // value.
      const onEnd = () => resolve();
      // Waits for the popup to be hidden and not for a press, so that dialogs awaited in a loop
      // come one after another.
      PopupHost.show(<TestDialog {...props} />, { onModalDidHidden: onEnd });
    }),
};

function TestDialog({ template, btPassword }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { name, scene, code, connectTypeId } = template;
  // Cloud boxes show their code and the cloud tip; every other connection type gets the Bluetooth
  // tip.
  const isCloudBox = connectTypeId === ConnectType.cloudBox;

  async function print() {
    // A falsy answer leaves the dialog open, so the user can press print again or cancel.
    if (await templateActions.printTestPage(template)) popup.close();
  }

  // The password and its tip depend on `btPassword` alone and not on the connection type. A cloud
  // box without one shows name, print type, code and the cloud tip.
  return (
    <View style={styles.card}>
      <View style={styles.header}>
        <Text style={styles.title}>{t('printTestPage')}</Text>
      </View>
      <View style={styles.content}>
        <Text style={styles.value}>{`${t('configName')}  ${name}`}</Text>
        <Text style={styles.value}>{`${t('printType')}  ${sceneLabel(scene)}`}</Text>
        {isCloudBox ? <Text style={styles.code}>{code}</Text> : null}
        {btPassword ? <Text style={styles.code}>{btPassword}</Text> : null}
        {btPassword ? <Text style={styles.tip}>{t('printTestPasswordTip')}</Text> : null}
        <Text style={styles.tip}>
          {t(isCloudBox ? 'printTestCloudTip' : 'printTestBluetoothTip')}
        </Text>
      </View>
      <View style={styles.footer}>
        <Touchable
          hitSlop={5}
          style={[styles.button, styles.cancel]}
          accessibilityRole="button"
          onPress={() => popup.close()}
        >
          <Text style={styles.cancelText}>{t('cancel')}</Text>
        </Touchable>
        <DebouncedTouchable
          hitSlop={5}
          style={[styles.button, styles.print]}
          accessibilityRole="button"
          onPress={print}
        >
          <Text style={styles.printText}>{t('print')}</Text>
        </DebouncedTouchable>
      </View>
    </View>
  );
}

/**
 * Both footer buttons have `flex: 1` and share the width: a card of 300 less 32 padding and a gap
 * of 12 leaves 256, so 128 each. A radius of 17 on a height of 34 makes their ends round.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      width: 300,
      maxWidth: '100%',
      borderRadius: 12,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    header: { height: 44, alignItems: 'center', justifyContent: 'center' },
    title: { ...text.value, fontWeight: '600' },
    content: {
      gap: 6,
      marginHorizontal: 16,
      padding: 12,
      borderRadius: 8,
      backgroundColor: colors.qk_primaryFillColor,
    },
    value: { ...text.note, color: colors.qk_primaryInfoColor },
    code: { ...text.name, fontWeight: '600', textAlign: 'center', color: colors.qk_primaryColor },
    tip: { ...text.caption, color: colors.qk_primaryColor },
    footer: { flexDirection: 'row', gap: 12, padding: 16 },
    button: {
      flex: 1,
      height: 34,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 17,
    },
    cancel: { borderWidth: 1, borderColor: colors.qk_secondaryButtonBorderColor },
    print: { backgroundColor: colors.qk_primaryButtonColor },
    cancelText: text.body,
    printText: { ...text.body, color: colors.qk_depthBgInfoColor },
  });
}
