/*
 * Makes one refresh controller for as long as activity and platform stay the same, mounts it after
 * the first render and disposes of it at the end.
 */
import { useEffect, useMemo } from 'react';
import { isDuoNavigatorCapableAtLaunch } from '../../duo/isDuoNavigatorCapableAtLaunch';
import { interactions } from '../../platform/interactions';
import type { SupplierPlatformStore } from '../SupplierPlatformStore';
import { createRefreshController } from './createRefreshController';
import { useDuoLegacyServiceActivity } from './useDuoLegacyServiceActivity';

/** Holds the loads of a page together where another one can stand beside it; elsewhere there is none. */
export function useDuoLegacyRefreshController(platform: SupplierPlatformStore) {
  const activity = useDuoLegacyServiceActivity();
  const controller = useMemo(
    () =>
      isDuoNavigatorCapableAtLaunch
        ? createRefreshController(activity, platform, interactions.after)
        : undefined,
    [activity, platform],
  );

  useEffect(() => {
    const stop = controller?.mount();
    return () => {
      controller?.dispose();
      stop?.();
    };
  }, [controller]);
  // Without a dependency list this runs after every render, so a change that came with one is
  // noticed. It stands below the mounting effect because `refresh` does nothing before that.
  useEffect(() => controller?.refresh());
  return controller;
}
