import type { BarcodeScanningResult } from 'expo-camera';

/** Android shortens what it understands: of a network's code its `data` has only the name. */
export const textOfCode = ({ raw, data }: Pick<BarcodeScanningResult, 'raw' | 'data'>) =>
  raw || data || '';
