import type { BarcodeType } from 'expo-camera';
import type { StyleProp, ViewStyle } from 'react-native';

export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** A code before the camera; without a box where the device doesn't tell its place. */
export interface SeenCode {
  value: string;
  /** Within the camera's view. */
  box?: Box;
}

export interface CodeCameraProps {
  style?: StyleProp<ViewStyle>;
  types: BarcodeType[];
  isTorchOn?: boolean;
  onReady?: (hasTorch: boolean) => void;
  /** Called again and again with what is before the camera, and once more when nothing is there. */
  onCodes: (codes: SeenCode[]) => void;
  onMissing: () => void;
}
