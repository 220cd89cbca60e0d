/*
 * Picks the component for the session's phase by table. BEFORE is asked first and serves both
 * kinds of device; then SCANNER or PRINTER gives the body, for printers under the step bar. Each
 * body gets only `setup`, and when the phase changes this observer picks again.
 */
import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import type { NetConfigPhase } from '../netConfig/netConfigTypes';
import {
  type BodyProps,
  CheckingOnline,
  ContextChanged,
  RegisterFailed,
  Registering,
  StatusUnknown,
  Unsupported,
  VerifyTimeout,
} from './commonBodies';
import { FailureCard } from './FailureCard';
import { PrinterStepBar } from './PrinterStepBar';
import {
  ConnectingHotspot,
  HotspotGuide,
  InitializingHotspot,
  PrinterOnline,
  PrinterWaiting,
  PrinterWifi,
  Probing,
  ReleasingHotspot,
  Sending,
} from './printerBodies';
import { ScannerQr, ScannerTimeout, ScannerWifi } from './scannerBodies';

/**
 * Partial, so a phase that a table lacks is allowed and draws no body.
 */
type Bodies = Partial<Record<NetConfigPhase, ComponentType<BodyProps>>>;

/** Before the ways of printers and scanners part. */
const BEFORE: Bodies = {
  resolvingModel: Registering,
  registering: Registering,
  checkingOnline: CheckingOnline,
  onlineStatusUnknown: StatusUnknown,
  unsupported: Unsupported,
  registerFailed: RegisterFailed,
};

const PRINTER: Bodies = {
  initializingHotspot: InitializingHotspot,
  inputWifi: PrinterWifi,
  awaitingHotspot: HotspotGuide,
  probing: Probing,
  probeFailed: HotspotGuide,
  connectingHotspot: ConnectingHotspot,
  sending: Sending,
  releasingHotspot: ReleasingHotspot,
  verifying: PrinterWaiting,
  verifyTimeout: VerifyTimeout,
  online: PrinterOnline,
  failed: FailureCard,
};

/**
 * 'inputWifi' and 'generatingQr' share one component, so React keeps it mounted with its state
 * between these phases. The same holds for ScannerQr from 'verifying' to 'online'.
 */
const SCANNER: Bodies = {
  inputWifi: ScannerWifi,
  generatingQr: ScannerWifi,
  verifying: ScannerQr,
  verifyTimeout: ScannerTimeout,
  online: ScannerQr,
  failed: FailureCard,
};

/** What the user sees and can do in the session's phase. */
export const SetupBody = observer(function SetupBody({ setup }: BodyProps) {
  const { session, isContextChanged } = setup;
  const { phase, kind } = session;
  // This comes before the tables, so a changed context hides the body in whatever phase the
  // session is.
  if (isContextChanged) return <ContextChanged setup={setup} />;
  const First = BEFORE[phase];
  if (First) return <First setup={setup} />;
  const Body = (kind === 'scanner' ? SCANNER : PRINTER)[phase];
  return (
    <>
      {kind === 'printer' ? <PrinterStepBar session={session} /> : null}
      {Body ? <Body setup={setup} /> : null}
    </>
  );
});
