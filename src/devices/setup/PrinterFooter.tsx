/*
 * Draws the buttons under the page of a printer's setup. The phase picks an entry of STEPS, whose
 * `go` calls the session or leaves the page. Scanners get no footer, and neither does a setup
 * whose context has changed.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { type TextKey, t } from '../../core/texts/i18n';
import type { NetConfigPhase } from '../netConfig/netConfigTypes';
import type { CloudDeviceSetup } from './CloudDeviceSetup';
import type { BodyProps } from './commonBodies';
import { Hint, SecondaryButton, TextAction } from './pieces';

interface Step {
  text: TextKey;
  go: (setup: CloudDeviceSetup) => unknown;
  hint?: TextKey;
}

/**
 * Awaiting the hotspot and a failed probe go on by the same call, so a second try takes the same
 * path as the first.
 */
const detect = ({ session }: CloudDeviceSetup) => session.confirmHotspotConnected();

/** The one way on from a phase. */
const STEPS: Partial<Record<NetConfigPhase, Step>> = {
  initializingHotspot: {
    text: 'cloudNetConfigInitializedContinue',
    go: ({ session }) => session.confirmHotspotInitialized(),
  },
  failed: { text: 'cloudNetConfigRetryNetwork', go: ({ session }) => session.retryPrinterConfig() },
  awaitingHotspot: {
    text: 'cloudNetConfigDetectHotspot',
    go: detect,
    hint: 'cloudNetConfigDetectHotspotHint',
  },
  probeFailed: {
    text: 'cloudNetConfigDetectAgain',
    go: detect,
    hint: 'cloudNetConfigDetectHotspotHint',
  },
  verifyTimeout: {
    text: 'cloudNetConfigContinueWaiting',
    // VerifyTimeout leaves this button out for printers, so the footer is where they get it.
    go: ({ session }) => session.continueWaiting(),
  },
  online: { text: 'done', go: (setup) => setup.leave() },
};

export const PrinterFooter = observer(function PrinterFooter({ setup }: BodyProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { session, isPrinter, isContextChanged } = setup;
  const { phase, mode, failure } = session;
  // A phase without an entry gives undefined. 'probing' has none, yet in manual mode canCancel
  // keeps the footer with the cancel button alone; in 'sending' both are missing and nothing is
  // drawn.
  const step = STEPS[phase];
  const canCancel = phase === 'probing' && mode === 'manual';
  // Only failures at these two stages add the link to the store's Wi-Fi beside the retry; a
  // failure elsewhere, or none recorded, leaves the retry alone.
  const isPhones = failure?.stage === 'hotspot' || failure?.stage === 'probe';
  if (!isPrinter || isContextChanged || !(step || canCancel)) return null;
  return (
    <View style={styles.footer}>
      <View style={styles.content}>
        {step?.hint ? <Hint>{t(step.hint)}</Hint> : null}
        {step ? <ConfirmButton title={t(step.text)} onPress={() => step.go(setup)} /> : null}
        {phase === 'failed' && isPhones ? (
          <TextAction text="cloudNetConfigEditStoreWifi" onPress={() => session.editWifi()} />
        ) : null}
        {canCancel ? (
          <SecondaryButton
            text="cloudNetConfigCancelDetection"
            onPress={() => session.cancelHotspotProbe()}
          />
        ) : null}
      </View>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    footer: {
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    // As wide as the page above it.
    content: { gap: 8, width: '100%', maxWidth: 568, alignSelf: 'center' },
  });
}
