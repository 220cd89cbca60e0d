/*
 * Wraps a screen so that the navigation it gets, by prop and by context, is the one PaneFocus
 * makes for its route, or the plain one where no PaneFocus is provided.
 */
import { NavigationContext } from '@react-navigation/native';
import { createContext, useContext, useMemo } from 'react';
import type { Screen, ScreenProps } from '../../navigation/ScreenProps';
import type { PaneFocus } from './PaneFocus';

export const PaneFocusContext = createContext<PaneFocus | undefined>(undefined);

/**
 * A new wrapper for the same screen would be another component type to React and remount it.
 */
const known = new Map<Screen, Screen>();

/** The same screen, whose `navigation` is focused while it is in use in its pane. */
export function inPane(Page: Screen): Screen {
  const wrapped = known.get(Page) ?? wrap(Page);
  known.set(Page, wrapped);
  return wrapped;
}

function wrap(Page: Screen): Screen {
  return function InPane({ navigation, route }: ScreenProps) {
    const focus = useContext(PaneFocusContext);
    const own = useMemo(
      () => focus?.wrap(navigation, route.key) ?? navigation,
      [focus, navigation, route.key],
    );
    return (
      <NavigationContext value={own as never}>
        <Page navigation={own} route={route} />
      </NavigationContext>
    );
  };
}
