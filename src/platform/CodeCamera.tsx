import { type BarcodeScanningResult, CameraView } from 'expo-camera';
import type { CodeCameraProps, SeenCode } from './CodeCameraProps';
import { textOfCode } from './textOfCode';

function seen(result: BarcodeScanningResult): SeenCode {
  const { origin, size } = result.bounds;
  // iPhones give an empty box for some kinds.
  const box = size.width > 0 || size.height > 0 ? { ...origin, ...size } : undefined;
  return { value: textOfCode(result), box };
}

/** The camera, reading codes. */
export function CodeCamera(props: CodeCameraProps) {
  const { style, types, isTorchOn, onReady, onCodes, onMissing } = props;
  return (
    <CameraView
      style={style}
      facing="back"
      enableTorch={isTorchOn}
      barcodeScannerSettings={{ barcodeTypes: types }}
      onCameraReady={() => onReady?.(true)}
      onBarcodeScanned={(result) => onCodes([seen(result)])}
      onMountError={onMissing}
    />
  );
}
