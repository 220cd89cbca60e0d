/*
 * Draws what the user sees while a printer is brought into the shop's network, from joining its
 * hotspot to the result. The bodies keep no state: those that get `setup` read `setup.session` and
 * call its methods when something is pressed, and as MobX observers they are drawn again when an
 * observable they have read changes. Which body is on the screen is decided by whoever renders
 * them, except that `Probing` hands over to `HotspotGuide` in manual mode.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { wifiPhone } from '../../platform/wifiPhone';
import { CloudPrinterConfigSummary } from '../printers/CloudPrinterConfigSummary';
import { type BodyProps, Fallback } from './commonBodies';
import { failureTitle } from './failureTitle';
import { HotspotCredentials } from './HotspotCredentials';
import { PrinterHotspotGuide } from './PrinterHotspotGuide';
import {
  Card,
  Hint,
  Notice,
  SecondaryButton,
  TextAction,
  Title,
  ValueRow,
  Waiting,
} from './pieces';
import { WifiInput } from './WifiInput';

/** Android opens its page of networks for an application; iPhones don't. */
const opensWifiSettings = () => wifiPhone.apiLevel !== undefined;

/** The user joins the printer's network by hand. */
export const HotspotGuide = observer(function HotspotGuide({ setup }: BodyProps) {
  const { session } = setup;
  // One card serves several phases. In `probeFailed` the error and the pictures are added above
  // the credentials; in `probing` the actions give way to a spinner, so nobody can edit the Wi-Fi
  // or leave by the fallback while the phone is still trying.
  const { phase, failure, hotspotInfo } = session;
  // An iPhone is told by elimination: `radio` is there, but no `apiLevel`. Where `radio` is
  // missing too, the general steps are shown, yet still no settings button, because that depends
  // on `apiLevel` alone.
  const isIphone = wifiPhone.radio && !opensWifiSettings();
  return (
    <Card>
      <Title>{t('cloudNetConfigManualConnectTitle')}</Title>
      <Hint>
        {t(isIphone ? 'cloudNetConfigManualConnectStepsIos' : 'cloudNetConfigManualConnectSteps')}
      </Hint>
      {phase === 'probeFailed' ? (
        <>
          <Title isError>{failureTitle(failure)}</Title>
          <PrinterHotspotGuide />
        </>
      ) : null}
      <HotspotCredentials hotspot={hotspotInfo} />
      <Notice>{t('cloudNetConfigHotspotNoInternetHint')}</Notice>
      {phase === 'probing' ? (
        <Waiting text="cloudNetConfigProbing" />
      ) : (
        <>
          {opensWifiSettings() ? (
            <SecondaryButton
              text="cloudNetConfigGoSettings"
              onPress={() => wifiPhone.openWifiSettings().catch(showError)}
            />
          ) : null}
          <TextAction text="cloudNetConfigEditStoreWifi" onPress={() => session.editWifi()} />
          <Fallback setup={setup} />
        </>
      )}
    </Card>
  );
});

/**
 * In manual mode the guide stays in place while the phone probes, so the credentials remain
 * readable. Otherwise there is nothing to do by hand, and the spinner is enough.
 */
export const Probing = observer(function Probing({ setup }: BodyProps) {
  if (setup.session.mode === 'manual') return <HotspotGuide setup={setup} />;
  return (
    <Card>
      <Waiting text="cloudNetConfigProbing" />
    </Card>
  );
});

/**
 * This body and the next two read nothing from the session, so they need neither `setup` nor
 * `observer`.
 */
export const ConnectingHotspot = () => (
  <Card>
    <Waiting text="cloudNetConfigConnectingHotspot" />
  </Card>
);

export const ReleasingHotspot = () => (
  <Card>
    <Waiting text="cloudNetConfigReleasingHotspot" />
  </Card>
);

export const Sending = () => (
  <Card>
    <Waiting text="cloudNetConfigSending" />
  </Card>
);

/** A printer that is online opens its own network only when it is told to. */
export const InitializingHotspot = () => (
  <Card>
    <Notice>{t('cloudNetConfigReconfigureNotice')}</Notice>
    <PrinterHotspotGuide compact={false} />
  </Card>
);

/**
 * The form and the button are the same in each mode; `auto` only adds the hint between them.
 * `canSubmit` is read while rendering, so that the observer can enable the button as the input
 * changes.
 */
export const PrinterWifi = observer(function PrinterWifi({ setup }: BodyProps) {
  const { session } = setup;
  return (
    <Card>
      <WifiInput setup={setup} />
      {session.mode === 'auto' ? <Hint>{t('cloudNetConfigJoinNetworkHint')}</Hint> : null}
      <ConfirmButton
        title={t('cloudNetConfigAutoConnect')}
        disabled={!session.canSubmit}
        onPress={() => session.submit()}
      />
    </Card>
  );
});

/**
 * `sendUnconfirmed` changes the title and nothing else: without a confirmation the page still
 * waits for the printer to come online, and doesn't treat it as a failure. A restart asks the
 * session to keep the Wi-Fi password, so that it needn't be typed again.
 */
export const PrinterWaiting = observer(function PrinterWaiting({ setup: { session } }: BodyProps) {
  return (
    <Card>
      <Title>
        {t(
          session.sendUnconfirmed
            ? 'cloudNetConfigSentUnconfirmed'
            : 'cloudNetConfigSentSwitchBack',
        )}
      </Title>
      <Waiting text="cloudNetConfigWaitingOnline" />
      <SecondaryButton
        text="cloudNetConfigRestart"
        onPress={() => session.restart({ keepWifiPassword: true })}
      />
    </Card>
  );
});

/** What the printer prints stands right below: the first paper is one press away. */
export const PrinterOnline = observer(function PrinterOnline({ setup: { session } }: BodyProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // `registerInfo` may be absent, and then the id from the input serves: with `P2` registered and
  // `P1` entered the summary gets `P2`, without a registration `P1`.
  const { input, registerInfo, wifiName } = session;
  return (
    <>
      <Card>
        <View style={styles.line}>
          <View style={styles.badge}>
            <Text style={styles.tick}>✓</Text>
          </View>
          <Title>{t('cloudNetConfigOnline')}</Title>
        </View>
        <ValueRow label="cloudNetConfigConfiguredWifi" value={wifiName} />
      </Card>
      <CloudPrinterConfigSummary printerDeviceId={registerInfo?.deviceId ?? input.deviceId} />
    </>
  );
});

/**
 * The badge is a circle because its radius of 14 is half its side of 28; change them together.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    badge: {
      width: 28,
      height: 28,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 14,
      backgroundColor: colors.qk_greenColor,
    },
    tick: { ...texts(theme).name, fontWeight: '600', color: colors.qk_depthBgInfoColor },
  });
}
