import { createContext, useContext } from 'react';
import type { SuggestionHeadsStore } from './SuggestionHeadsStore';

export const SuggestionHeadsContext = createContext<{ store?: SuggestionHeadsStore }>({});

export function useSuggestionHeads(): SuggestionHeadsStore {
  const { store } = useContext(SuggestionHeadsContext) ?? {};
  if (!store) throw new Error('useSuggestionHeads has no SuggestionHeadsContext around it');
  return store;
}
