import {
  CommonActions,
  DefaultTheme,
  type NavigationAction,
  NavigationContainer,
  type NavigationContainerRef,
  StackActions,
} from '@react-navigation/native';
import { type RefObject, useEffect, useMemo, useRef, useState } from 'react';
import { useTheme } from '../components/theme/ThemeKit';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { loadDue } from '../core/loading/loadAgain';
import { AppLogger } from '../core/usage/AppLogger';
import { LogTypeEnum } from '../core/usage/LogTypeEnum';
import { isDuoNavigatorCapableAtLaunch } from '../duo/isDuoNavigatorCapableAtLaunch';
import { backPress } from '../platform/backPress';
import { doubleTap } from '../platform/doubleTap';
import { backSteps } from './backSteps';
import { prepareMainStack } from './MainStack';
import { navigationRef } from './navigationRef';
import { renewWhenQuiet } from './renewPage';
import { SwitchNavigator } from './SwitchNavigator';
import { stepBack } from './stepBack';

type ContainerRef = RefObject<NavigationContainerRef<ReactNavigation.RootParamList> | null>;

/** The one container in which every screen lives. */
export function Navigator() {
  const { colors, isDark } = useTheme();
  const previousRoute = useRef('');
  const theme = useMemo(() => {
    const background = colors.qk_primaryBackgroundColor;
    return { ...DefaultTheme, dark: isDark, colors: { ...DefaultTheme.colors, background } };
  }, [colors, isDark]);

  const [isReady, setReady] = useState(!isDuoNavigatorCapableAtLaunch);
  useEffect(() => {
    // Without them one page at a time still serves.
    prepareMainStack()
      .catch((error) => console.warn('The panes can’t be loaded', error))
      .finally(() => setReady(true));
  }, []);
  // The container would take the presses for itself, were it asked first.
  useEffect(() => (isReady ? backPress.subscribe(() => stepBack()) : undefined), [isReady]);

  function handleReady() {
    previousRoute.current = navigationRef.getCurrentRouteName() ?? '';
    notePages();
  }

  function notePages() {
    doubleTap.noteNews();
    backPress.setDepth(backSteps(navigationRef.current?.getRootState()));
  }

  function handleStateChange() {
    const prevRoute = previousRoute.current;
    const currentRoute = navigationRef.getCurrentRouteName() ?? '';
    AppLogger.log(
      LogTypeEnum.ScreenTrackLog,
      JSON.stringify({ isMain: true, prevRoute, currentRoute }),
    );
    navigationRef.setLastRouteName(currentRoute);
    EventBus.emit(EventTypes.HIDE_FILTER_BAR);
    loadDue();
    renewWhenQuiet();
    previousRoute.current = currentRoute;
    notePages();
  }

  if (!isReady) return null;
  return (
    <NavigationContainer
      ref={navigationRef as unknown as ContainerRef}
      theme={theme}
      // The drawer's menu opens screens of the stack beside it.
      navigationInChildEnabled
      documentTitle={{ enabled: false }}
      onReady={handleReady}
      onStateChange={handleStateChange}
      onUnhandledAction={openUnavailable}
    >
      <SwitchNavigator />
    </NavigationContainer>
  );
}

function openUnavailable({ type, payload, source }: Readonly<NavigationAction>) {
  const name = (payload as { name?: string } | undefined)?.name;
  const isOpening = ['NAVIGATE', 'PUSH', 'REPLACE'].includes(type);
  if (isOpening && name !== 'UnavailableScreen') {
    const open = type === 'REPLACE' ? StackActions.replace : CommonActions.navigate;
    navigationRef.dispatch({ ...open('UnavailableScreen', { name }), source });
  }
}
