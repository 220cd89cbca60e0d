import { createContext, useContext } from 'react';
import type { GlobalSearchStore } from './GlobalSearchStore';

export const GlobalSearchContext = createContext<GlobalSearchStore | undefined>(undefined);

/** The store of the search screen around the component. */
export function useGlobalSearchStore(): GlobalSearchStore {
  const store = useContext(GlobalSearchContext);
  if (!store) throw new Error('useGlobalSearchStore must be used within a GlobalSearchProvider');
  return store;
}
