import { useEffect } from 'react';
import type { ScreenProps } from '../../navigation/ScreenProps';

export interface CorrectionParams {
  /** Who comes to change the bill finds its editor open above it. */
  isToCorrect?: boolean;
}

export function useCorrection(
  { navigation, route }: ScreenProps<CorrectionParams>,
  isLoaded: boolean,
  edit: () => unknown,
) {
  const isWanted = isLoaded && route.params.isToCorrect;

  // biome-ignore lint/correctness/useExhaustiveDependencies: it opens once
  useEffect(() => {
    if (!isWanted) return;
    navigation.setParams({ isToCorrect: undefined });
    edit();
  }, [isWanted]);
}
