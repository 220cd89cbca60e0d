/*
 * Shows why a setup failed and offers the ways on from there. A printer that failed at the hotspot
 * or probe stage goes to HotspotFailure, which either shows the guide for the printer or tells
 * what the phone lacks; other failures get a plain card with title, detail and buttons. Neither
 * card keeps state of its own: both read the session as observers and act by calling its methods.
 */
import { observer } from 'mobx-react-lite';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { t } from '../../core/texts/i18n';
import type { WifiErrorReason } from '../wifi/describeWifiError';
import type { WifiEnvironment } from '../wifi/WifiBridge';
import { type BodyProps, Fallback } from './commonBodies';
import { failureTitle } from './failureTitle';
import { HotspotCredentials } from './HotspotCredentials';
import { PrinterHotspotGuide } from './PrinterHotspotGuide';
import { Card, Hint, SecondaryButton, TextAction, Title } from './pieces';
import { WifiTrouble } from './WifiTrouble';
import { wifiErrorText } from './wifiErrorText';

/** The user can help at the printer. */
const AT_THE_PRINTER: WifiErrorReason[] = [
  'hotspot-not-found',
  'not-found-or-timeout',
  'auth-failed',
  'user-denied',
  'unknown',
];
/**
 * Both are in AT_THE_PRINTER too, so their text stands above the guide. The other reasons there
 * show the guide without it.
 */
const TOLD_APART: WifiErrorReason[] = ['auth-failed', 'user-denied'];

export const FailureCard = observer(function FailureCard({ setup }: BodyProps) {
  const { session, isPrinter } = setup;
  const { failure, mode } = session;
  const isPhones = failure?.stage === 'hotspot' || failure?.stage === 'probe';
  if (isPrinter && isPhones) return <HotspotFailure setup={setup} />;
  // A printer finds no restart button here because PrinterFooter gives it a retry in the phase
  // 'failed'.
  return (
    <Card>
      <Title isError>{failureTitle(failure)}</Title>
      {failure?.detail ? <Hint>{failure.detail}</Hint> : null}
      {isPrinter ? null : (
        <ConfirmButton title={t('cloudNetConfigRestart')} onPress={() => session.restart()} />
      )}
      {mode === 'auto' ? (
        <SecondaryButton
          text="cloudNetConfigUseManual"
          onPress={() => session.fallbackToManual()}
        />
      ) : null}
      <Fallback setup={setup} />
    </Card>
  );
});

/** The phone didn't get to the printer. */
const HotspotFailure = observer(function HotspotFailure({ setup }: BodyProps) {
  const { session } = setup;
  const { failure, failureWifiEnvironment: environment, hotspotInfo } = session;
  // A failure without a Wi-Fi error counts as 'unknown', which AT_THE_PRINTER holds, so the guide
  // is shown.
  const reason = failure?.wifiError?.reason ?? 'unknown';
  return (
    <Card>
      <Title isError>{failureTitle(failure)}</Title>
      {TOLD_APART.includes(reason) ? <Hint>{wifiErrorText(reason)}</Hint> : null}
      {AT_THE_PRINTER.includes(reason) ? (
        <PrinterHotspotGuide />
      ) : (
        <PhoneTrouble reason={reason} environment={environment} />
      )}
      <HotspotCredentials hotspot={hotspotInfo} />
      <TextAction text="cloudNetConfigManualConnect" onPress={() => session.fallbackToManual()} />
      <Fallback setup={setup} />
    </Card>
  );
});

interface TroubleProps {
  reason: WifiErrorReason;
  /** Asked again when the user came back from the settings. */
  environment?: WifiEnvironment;
}

/** What the phone lacks. With the first put right, it may be the next thing. */
function PhoneTrouble({ reason, environment }: TroubleProps) {
  if (environment?.ready) return <Hint>{t('cloudNetConfigWifiSettingsReady')}</Hint>;
  // The present state outranks the failure's reason: after 'scan-unavailable', an environment that
  // now says 'location-permission' shows the latter. With no environment, or an 'unknown' one, the
  // first reason stays.
  const now = environment?.reason ?? 'unknown';
  return <WifiTrouble reason={now === 'unknown' ? reason : now} />;
}
