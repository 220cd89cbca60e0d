import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { printKey } from '../platform/printKey';

/** Prints the bill on show by the keys that print anywhere else. */
export function usePrintKey(print: () => unknown) {
  const isFocused = useIsFocused();
  const handleKey = useEffectEvent(() => void print());
  useEffect(() => (isFocused ? printKey.subscribe(handleKey) : undefined), [isFocused]);
}
