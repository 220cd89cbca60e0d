import { useState } from 'react';

/** The value of a group of options: the caller's, or its own where the caller holds none. */
export function useGroupValue<T>(
  value: T | undefined,
  defaultValue: T,
  onChange?: (value: T) => void,
): [T, (next: T) => void] {
  const [own, setOwn] = useState(defaultValue);
  function change(next: T) {
    setOwn(next);
    onChange?.(next);
  }
  return [value ?? own, change];
}
