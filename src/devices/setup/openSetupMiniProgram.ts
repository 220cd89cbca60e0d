/*
 * Hands a setup over to the mini program and, for scanners, takes the result back.
 * openSetupMiniProgram builds the path, notes the fallback with the tracker and launches;
 * followSetupMiniProgram listens for the answer and passes bindNewScanner on to deal with it. Both
 * work through scannerHandoff with the same device id, and the listening has to be on when the
 * answer comes.
 */
import { withMessenger } from '../../components/popup/openMiniProgram';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { AppConfig } from '../../core/AppConfig';
import { t } from '../../core/texts/i18n';
import { ShareSvc } from '../../platform/ShareSvc';
import {
  beginCloudScannerMiniProgramHandoff,
  handleCloudScannerMiniProgramSuccess,
  resetCloudScannerMiniProgramOrigin,
} from '../cloud/scannerHandoff';
import { defaultNetConfigTracker, NetConfigStep } from '../netConfig/netConfigRecords';
import type { CloudDeviceNetConfigInput } from '../netConfig/netConfigTypes';
import { bindNewScanner } from './bindNewScanner';

const RELEASED = 0;

/**
 * Encoding keeps a value from breaking the query: { s: 'A&1', m: 'X' } becomes 's=A%261&m=X'.
 */
const query = (values: Record<string, string>) =>
  Object.entries(values)
    .map(([key, value]) => `${key}=${encodeURIComponent(value)}`)
    .join('&');

/** Where the application can't set a device up, the maker's mini program may. */
export function openSetupMiniProgram(input: CloudDeviceNetConfigInput) {
  const { source, deviceId: d, serialNo: s, model: m, skipAutoBind = false } = input;
  const path = `pages/index/index?${query({ s, m, d })}`;
  const program = { userName: AppConfig.setupMiniProgram, path, miniProgramType: RELEASED };
  const track = (success: boolean) =>
    defaultNetConfigTracker({ step: NetConfigStep.fallback, success });
  function open() {
    track(true);
    // The scanner's handoff begins before the launch and learns through `finish` whether the
    // program opened. For other sources `finish` is undefined and skipped.
    const finish =
      source === 'scanner' ? beginCloudScannerMiniProgramHandoff(d, skipAutoBind) : undefined;
    ShareSvc.launchMiniProgram(program, (isOpened) => {
      finish?.(isOpened);
      if (!isOpened) Toast.show(t('jumpFailCheckWechat'));
    });
  }
  withMessenger(open, (reason) => {
    track(false);
    Toast.show(reason);
  });
}

/** Takes over the scanner that the mini program has set up. Gives what ends the listening. */
export function followSetupMiniProgram({ source, deviceId }: CloudDeviceNetConfigInput) {
  // Other sources get an empty function, so the caller can end the listening without asking for
  // the kind.
  if (source !== 'scanner') return () => undefined;
  const stopListening = ShareSvc.onMiniProgramResponse((response) => {
    if (response?.extMsg !== 'success') return;
    handleCloudScannerMiniProgramSuccess(deviceId, bindNewScanner, response)?.catch(showError);
  });
  return () => {
    stopListening();
    resetCloudScannerMiniProgramOrigin(deviceId);
  };
}
