import { createContext, useContext } from 'react';
import type { SupplierPlatformStore } from './SupplierPlatformStore';

/** The way to the suppliers' platform, which all pages about them share. */
export const SupplierPlatformContext = createContext<{ store: SupplierPlatformStore } | undefined>(
  undefined,
);

export function useSupplierPlatform(): SupplierPlatformStore {
  const context = useContext(SupplierPlatformContext);
  if (!context) {
    throw new Error('useSupplierPlatform has no SupplierPlatformContext around it');
  }
  return context.store;
}
