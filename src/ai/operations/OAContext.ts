/*
 * Hands an OAStore down the component tree; the hook throws where no provider supplies one.
 */
import { createContext, useContext } from 'react';
import type { OAStore } from './OAStore';

export const OAContext = createContext<{ store?: OAStore }>({});

export function useOAStore(): OAStore {
  const { store } = useContext(OAContext) ?? {};
  if (!store) throw new Error('useOAStore has no OAContext around it');
  return store;
}
