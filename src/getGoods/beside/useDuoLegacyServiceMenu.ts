/*
 * Ties a service menu to the life of its component and redraws when the menu publishes a change.
 */
import { useEffect, useMemo, useReducer } from 'react';
import { createServiceMenu } from './createServiceMenu';
import { useDuoLegacyServiceActivity } from './useDuoLegacyServiceActivity';

/** A menu of the page, which closes with it. */
export function useDuoLegacyServiceMenu() {
  const activity = useDuoLegacyServiceActivity();
  const menu = useMemo(() => createServiceMenu(activity), [activity]);
  const [, draw] = useReducer((times: number) => times + 1, 0);

  useEffect(() => {
    const stop = menu.mount();
    menu.subscribe(draw);
    return () => {
      menu.dispose();
      stop();
    };
  }, [menu]);
  // Runs after every render, but publishes only when the phase moves on, so redrawing comes to
  // rest.
  useEffect(() => menu.refresh());
  return menu;
}
