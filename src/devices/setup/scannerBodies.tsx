/*
 * Shows the form for the shop's Wi-Fi and then the QR code made from it. The form submits the
 * session; the page with the code follows the session's phase from verifying to online and can
 * restart it for a new code.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { KZQRCodeImage } from '../../components/picture/KZQRCodeImage';
import { t } from '../../core/texts/i18n';
import { type BodyProps, VerifyTimeout } from './commonBodies';
import { Card, Hint, SecondaryButton, Waiting } from './pieces';
import { WifiInput } from './WifiInput';

/** As large as the smallest phones show it: scanners read it from a hand's breadth. */
const QR_SIDE = 240;

export const ScannerWifi = observer(function ScannerWifi({ setup }: BodyProps) {
  const { session } = setup;
  const isGenerating = session.phase === 'generatingQr';
  return (
    <Card>
      <WifiInput setup={setup} />
      <ConfirmButton
        title={t(isGenerating ? 'cloudNetConfigGeneratingQr' : 'cloudNetConfigGenerateQr')}
        disabled={!session.canSubmit}
        onPress={() => session.submit()}
      />
    </Card>
  );
});

/** The scanner reads its network from the screen. */
export const ScannerQr = observer(function ScannerQr({ setup }: BodyProps) {
  const { session } = setup;
  // The press hands on the code and the input version of the same render, so the user confirms the
  // code he saw and not what the session may hold by then.
  const { phase, qrValue, wifiInputVersion } = session;
  const isOnline = phase === 'online';
  return (
    <Card>
      {qrValue ? (
        <View style={styles.code}>
          <KZQRCodeImage value={qrValue} size={QR_SIDE} />
        </View>
      ) : null}
      <Hint>{t(isOnline ? 'cloudNetConfigScannerOnlineHint' : 'cloudNetConfigScanQrHint')}</Hint>
      {phase === 'verifying' ? <Waiting text="cloudNetConfigWaitingOnline" /> : null}
      {isOnline ? (
        <ConfirmButton
          title={t('done')}
          onPress={() => setup.completeScannerQr(qrValue, wifiInputVersion)}
        />
      ) : null}
      {isOnline || phase === 'verifying' ? (
        <SecondaryButton
          text="cloudNetConfigRegenerateQr"
          onPress={() => session.restart({ keepWifiPassword: true })}
        />
      ) : null}
    </Card>
  );
});

/**
 * After a timeout the code stays above the message, as long as the session still has one. No
 * `observer` is needed here, since `setup` is only passed on.
 */
export const ScannerTimeout = ({ setup }: BodyProps) => (
  <>
    <ScannerQr setup={setup} />
    <VerifyTimeout setup={setup} />
  </>
);

/**
 * Built once for the module, as nothing in it depends on the theme.
 */
const styles = StyleSheet.create({ code: { alignItems: 'center' } });
