import { type BarcodeScanningResult, CameraView } from 'expo-camera';
import { useEffect, useRef } from 'react';
import type { CodeCameraProps, SeenCode } from './CodeCameraProps';
import { textOfCode } from './textOfCode';
import { timers } from './timers';

/** The device tells of codes alone: after so long without one there is none. */
const GONE_MS = 1100;

function seen(result: BarcodeScanningResult): SeenCode {
  const { origin, size } = result.bounds;
  // iPhones give an empty box for some kinds.
  const box = size.width > 0 || size.height > 0 ? { ...origin, ...size } : undefined;
  return { value: textOfCode(result), box };
}

/** The camera, reading codes. */
export function CodeCamera(props: CodeCameraProps) {
  const { style, types, isTorchOn, onReady, onCodes, onMissing } = props;
  const latest = useRef(onCodes);
  latest.current = onCodes;
  const stopWaiting = useRef(() => {});
  useEffect(() => () => stopWaiting.current(), []);

  function handleCode(result: BarcodeScanningResult) {
    onCodes([seen(result)]);
    stopWaiting.current();
    stopWaiting.current = timers.start(GONE_MS, () => latest.current([]));
  }

  return (
    <CameraView
      style={style}
      facing="back"
      enableTorch={isTorchOn}
      barcodeScannerSettings={{ barcodeTypes: types }}
      onCameraReady={() => onReady?.(true)}
      onBarcodeScanned={handleCode}
      onMountError={onMissing}
    />
  );
}
