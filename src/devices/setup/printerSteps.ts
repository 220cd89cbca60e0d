/*
 * Maps the phase of a printer's set-up to one of three steps and supplies their labels. Both
 * exported functions choose the flow through `flowOf`, so for the same session the index fits the
 * labels.
 */
import type { TextKey } from '../../core/texts/i18n';
import type { CloudDeviceNetConfigSession } from '../netConfig/CloudDeviceNetConfigSession';
import type { NetConfigPhase } from '../netConfig/netConfigTypes';

type State = Pick<CloudDeviceNetConfigSession, 'phase' | 'mode' | 'isReconfiguring' | 'failure'>;

interface Flow {
  labels: [TextKey, TextKey, TextKey];
  /** The phases of the first two steps; all others belong to the last. */
  steps: [NetConfigPhase[], NetConfigPhase[]];
}

const AGAIN: Flow = {
  labels: [
    'cloudNetConfigInitializeHotspot',
    'cloudNetConfigStepInputWifi',
    'cloudNetConfigStepResult',
  ],
  steps: [['initializingHotspot'], ['inputWifi']],
};

const BY_HAND: Flow = {
  labels: [
    'cloudNetConfigStepConnectHotspot',
    'cloudNetConfigStepInputWifi',
    'cloudNetConfigStepDone',
  ],
  steps: [
    ['awaitingHotspot', 'probing', 'probeFailed'],
    ['inputWifi', 'sending'],
  ],
};

const BY_ITSELF: Flow = {
  labels: [
    'cloudNetConfigStepInputWifi',
    'cloudNetConfigStepConnectHotspot',
    'cloudNetConfigStepDone',
  ],
  steps: [['inputWifi'], ['connectingHotspot', 'probing', 'sending', 'releasingHotspot']],
};

function flowOf({ isReconfiguring, mode }: State) {
  // Reconfiguring outranks the mode, because the user then begins by opening the hotspot on the
  // printer.
  if (isReconfiguring) return AGAIN;
  return mode === 'auto' ? BY_ITSELF : BY_HAND;
}

export const printerStepLabels = (session: State) => flowOf(session).labels;

/** Where a printer's set-up stands: 0, 1 or 2. */
export function printerStepIndex(session: State) {
  const { phase, failure } = session;
  const flow = flowOf(session);
  const place = flow.steps.findIndex((phases) => phases.includes(phase));
  if (place >= 0) return place;
  // In the automatic flow, joining and probing are the second step, so a failure there stays on
  // it: `failed` at `hotspot` gives 1, at `send` 2. By hand both give 2, like each phase that no
  // step lists.
  const isPhones = failure?.stage === 'hotspot' || failure?.stage === 'probe';
  return flow === BY_ITSELF && phase === 'failed' && isPhones ? 1 : 2;
}
