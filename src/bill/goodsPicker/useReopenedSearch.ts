import { useRoute } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';

/** The search field of a picker. Whoever wants to open the picker while it stands there types in it. */
export function useReopenedSearch() {
  const field = useRef<TextInput>(null);
  const { params } = useRoute();
  const known = useRef(params);
  useEffect(() => {
    if (params !== known.current) field.current?.focus();
    known.current = params;
  }, [params]);
  return field;
}
