/*
 * Puts up the dialog in which a customer pays a saved bill online, once scan pay is known to be
 * available. Camera, smart scanner, scan gun and a hidden text field all feed one ScanPayWait,
 * while codes typed into the prompt enter it by a separate way. The step in its store decides
 * whether the camera or the waiting view is drawn. The wait closes the popup and then reports the
 * outcome, and unmounting ends it.
 */
import { observer } from 'mobx-react-lite';
import { useContext, useEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  DeviceEventEmitter,
  Dimensions,
  StyleSheet,
  Text,
  TextInput,
  View,
} from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { AppAlert } from '../../../components/popup/AppAlert';
import { PopupContext } from '../../../components/popup/ModalContainer';
import { PopupHost } from '../../../components/popup/PopupHost';
import { PromptInputDialog } from '../../../components/popup/PromptInputDialog';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { SmartScannerSvc } from '../../../devices/SmartScannerSvc';
import { backPress } from '../../../platform/backPress';
import { focusedInput } from '../../../platform/focusedInput';
import { interactions } from '../../../platform/interactions';
import type { OnlinePayModel } from '../../payment/OnlinePayModel';
import { ScanPayGuard } from '../../payment/ScanPayGuard';
import { OnlinePayStep } from './OnlinePayStore';
import { PayCodeCamera } from './PayCodeCamera';
import { ScanFooterItem } from './ScanFooterItem';
import { ScanPayWait } from './ScanPayWait';

interface Props {
  /** The saved bill and the amount that is to come. */
  model: OnlinePayModel;
  /**
   * Called after the dialog and any open question have closed, so the caller can show something
   * new at once.
   */
  onSuccess: () => void;
  /** The customer didn't pay, or couldn't. */
  onFail?: () => void;
  /** The caller has just found out that scan pay is open. */
  statusCheckedBeforeSave?: boolean;
}

/**
 * A screen 360 wide gives 320, one 400 wide gives the full 335. It is measured once, when the
 * module loads, so later changes of the window don't count.
 */
const WIDTH = Math.min(335, Dimensions.get('window').width - 40);
const REFOCUS_MS = 1000;

const Dialog = observer(function ScanPayWaitDialog({ model, onSuccess, onFail }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  // The initializer runs on the first render alone, so one wait with its timer and polling lasts
  // as long as the dialog. It keeps the model and callbacks of that render; later props don't
  // reach it.
  const [wait] = useState(
    () => new ScanPayWait(model, { close: () => popup.close(), onSuccess, onFail }),
  );
  const [hasTorch, setHasTorch] = useState(false);
  // Held here and not in the camera, which is unmounted while the customer is charged. After a
  // refusal the camera comes back with the torch as it was.
  const [isTorchOn, setTorchOn] = useState(false);
  const { store } = wait;
  // A refused charge sets the step back to SCAN, so the camera and the choices reappear by
  // themselves.
  const isScanning = store.step === OnlinePayStep.SCAN;

  // Both dependencies stay the same for the life of the dialog, so the listeners are added once.
  // All of them share takeCode, whose throttle therefore also covers two devices that read the
  // same code.
  useEffect(() => {
    store.prefetchLocation();
    const listener = SmartScannerSvc.addObserver(wait.takeCode);
    const gun = DeviceEventEmitter.addListener('scanGunResult', ({ result }) =>
      wait.takeCode(String(result)),
    );
    // Going back asks the same question as the close button, since the customer may already be
    // paying.
    const back = backPress.subscribe(() => {
      wait.askToLeave();
      return true;
    });
    return () => {
      SmartScannerSvc.removeObserver(listener);
      gun.remove();
      back();
      // Needed when the popup goes without an outcome, as with its session: the counter and the
      // polling would otherwise run on. After a settled wait the second call changes nothing.
      wait.end();
    };
  }, [store, wait]);

  // enterCode skips the digit pattern and the list of refused codes, so a code refused before can
  // be tried again by hand. It is still ignored if a charge has begun while the prompt was open.
  function typeCode() {
    PromptInputDialog.show({
      title: t('typePayCode'),
      hint: t('payCodeHint'),
      keyboardType: 'numeric',
      isCode: true,
      onConfirm: wait.enterCode,
    });
  }

  return (
    <View style={styles.box}>
      <View style={styles.header}>
        <Text style={styles.title}>{t('scanPayTitle')}</Text>
        <Touchable
          style={styles.close}
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={t('back')}
          onPress={() => wait.askToLeave()}
        >
          <IconFont name="ic_close" size={16} color={colors.qk_tertiaryInfoColor} />
        </Touchable>
      </View>
      <Text style={styles.amount}>{moneyText(model.value)}</Text>
      <View style={styles.scanBox}>
        {isScanning ? (
          <PayCodeCamera isTorchOn={isTorchOn} onReady={setHasTorch} onCode={wait.takeCode} />
        ) : (
          <View style={styles.waiting}>
            <ActivityIndicator size="large" color={colors.qk_tertiaryInfoColor} />
            <Text style={styles.waitingText}>{t('waitingForPayment')}</Text>
            <Text style={styles.seconds}>{t('waitedSeconds', { n: store.waitSec })}</Text>
          </View>
        )}
      </View>
      <TypingScanner onCode={wait.takeCode} />
      {isScanning ? (
        <View style={styles.choices}>
          <ScanFooterItem
            title={t('typePayCode')}
            iconConfig={{ name: 'ui_edit', size: 24, color: colors.qk_primaryColor }}
            onPress={typeCode}
          />
          {hasTorch ? (
            <ScanFooterItem
              title={t('torch')}
              iconConfig={{ name: 'ic_eye', size: 24, color: colors.qk_primaryColor }}
              onPress={() => setTorchOn(!isTorchOn)}
            />
          ) : null}
        </View>
      ) : (
        <View style={styles.footer}>
          <Text style={styles.footerText}>{t('customerConfirmsOnPhone')}</Text>
        </View>
      )}
    </View>
  );
});

/** Some scanners type their codes like a keyboard: nobody sees the field that hears them. */
function TypingScanner({ onCode }: { onCode: (code: string) => void }) {
  const input = useRef<TextInput>(null);
  const [text, setText] = useState('');

  useEffect(() => {
    const listen = () => {
      // A field that has the focus keeps it, such as the one in the prompt for typing a code. It
      // also spares a code that is half typed into this field.
      if (focusedInput.exists()) return;
      // Clears remains of an interrupted code, which would otherwise stand in front of the next
      // one.
      setText('');
      input.current?.focus();
    };
    const cancel = interactions.after(listen);
    // Focus can be lost at any time, for example to a prompt that closes later, so it is fetched
    // back within about a second.
    const timer = setInterval(listen, REFOCUS_MS);
    return () => {
      cancel();
      clearInterval(timer);
    };
  }, []);

  return (
    <TextInput
      ref={input}
      style={hidden.input}
      aria-hidden
      inputMode="none"
      showSoftInputOnFocus={false}
      caretHidden
      submitBehavior="submit"
      value={text}
      onChangeText={setText}
      onSubmitEditing={() => {
        // Clearing doesn't alter the text of the current render, so the next line still hands over
        // the full code.
        setText('');
        onCode(text);
      }}
    />
  );
}

/** Collects the online payment of a saved bill: exactly one of the two callbacks is called. */
export const ScanPayWaitDialog = {
  // Resolves as soon as the dialog is put up or the alert is shown, not when the payment ends; the
  // outcome comes through the callbacks alone.
  async show(props: Props) {
    const { statusCheckedBeforeSave, onFail } = props;
    try {
      // A caller that has just checked saves the request. The assertion below runs either way, on
      // the status known by then.
      if (!statusCheckedBeforeSave && !(await ScanPayGuard.refreshScanPayStatus())) {
        throw new Error(t('scanPayUnknown'));
      }
      ScanPayGuard.assertScanPayAvailable();
    } catch (error) {
      const { message } = error as Error;
      // The bill is already saved, so the caller must hear of the failure in both cases: when the
      // alert is confirmed and when it is suppressed.
      AppAlert.alert(t('hint'), message, [{ text: t('understood'), onPress: onFail }], {
        dedupeScope: 'scan-pay-saved',
        onSuppressed: onFail,
      });
      return;
    }
    // The money is on its way, whatever becomes of the page.
    PopupHost.show(<Dialog {...props} />, { maskClosable: false, belongsTo: 'session' });
  },
};

const hidden = StyleSheet.create({
  input: { position: 'absolute', width: 1, height: 1, opacity: 0 },
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The scan area is a square of 80 percent of the dialog's width: 268 for 335.
  const side = WIDTH * 0.8;
  return StyleSheet.create({
    box: {
      width: WIDTH,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    header: { height: 50, alignItems: 'center', justifyContent: 'center' },
    title: { ...text.amount, fontWeight: '600' },
    close: { position: 'absolute', right: 16 },
    amount: {
      marginBottom: 12,
      textAlign: 'center',
      fontSize: ScreenScale.fontSize(34),
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
    scanBox: {
      width: side,
      height: side,
      alignSelf: 'center',
      borderRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    waiting: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 14 },
    waitingText: text.name,
    seconds: text.note,
    choices: { height: 96, flexDirection: 'row' },
    footer: { height: 50, alignItems: 'center', justifyContent: 'center' },
    footerText: text.note,
  });
}
