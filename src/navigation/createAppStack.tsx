import {
  createNavigatorFactory,
  type ParamListBase,
  type StackActionHelpers,
  type StackNavigationState,
  type TypedNavigator,
  useLocale,
  useNavigationBuilder,
} from '@react-navigation/native';
import {
  type StackNavigationEventMap,
  type StackNavigationOptions,
  type StackNavigatorProps,
  type StackTypeBag,
  StackView,
} from '@react-navigation/stack';
import { lazy, Suspense, useMemo } from 'react';
import { isDuoNavigatorCapableAtLaunch } from '../duo/isDuoNavigatorCapableAtLaunch';
import { clipped } from '../platform/clipped';
import { stillness } from '../platform/stillness';
import { AppStackRouter, type AppStackRouterOptions } from './AppStackRouter';
import { pageLayout } from './pageLayout';

export interface AppStackOptions {
  /**
   * For a stack inside the main one, whose pages stand side by side as well: these are lists there,
   * whatever they are elsewhere. All others go by their `role`.
   */
  businessRouteNames?: ReadonlySet<string>;
}

type Props = StackNavigatorProps & AppStackOptions & Pick<AppStackRouterOptions, 'entrances'>;

const PaneStack = lazy(async () => ({
  default: (await import('../duo/panes/PaneStack')).PaneStack,
}));

function AppStack(props: Props) {
  if (!isDuoNavigatorCapableAtLaunch || !props.businessRouteNames) return <PlainStack {...props} />;
  return (
    <Suspense>
      <PaneStack {...props} />
    </Suspense>
  );
}

function PlainStack(props: Props) {
  const { id, initialRouteName, entrances, children, screenListeners, screenOptions } = props;
  const { direction } = useLocale();
  const { state, describe, descriptors, navigation, render } = useNavigationBuilder<
    StackNavigationState<ParamListBase>,
    AppStackRouterOptions,
    StackActionHelpers<ParamListBase>,
    StackNavigationOptions,
    StackNavigationEventMap
  >(AppStackRouter as never, {
    id,
    initialRouteName,
    entrances,
    children,
    screenListeners,
    screenOptions,
    screenLayout: pageLayout,
  });
  const shown = useMemo(
    () => (stillness.isWanted ? standing(descriptors) : descriptors),
    [descriptors],
  );
  return render(
    <StackView
      detachInactiveScreens={props.detachInactiveScreens}
      direction={direction}
      state={state}
      describe={describe}
      descriptors={shown}
      navigation={navigation}
    />,
  );
}

/** The same pages, which come and go without a motion. */
function standing<T extends Record<string, { options: StackNavigationOptions }>>(pages: T): T {
  const entries = Object.entries(pages).map(([key, page]) => {
    return [key, { ...page, options: { ...page.options, animation: 'none' } }];
  });
  return Object.fromEntries(entries);
}

interface AppStackTypeBag extends Omit<StackTypeBag, 'Navigator'> {
  Navigator: typeof AppStack;
}

/** A browser would otherwise let a long screen grow and scroll as a whole, together with its footer. */
export const fullScreen: StackNavigationOptions = {
  headerShown: false,
  cardStyle: { flex: 1, ...clipped },
};

/** Every stack of the application comes from here, so that all of them lead back alike. */
export function createAppStack(): TypedNavigator<AppStackTypeBag> {
  return createNavigatorFactory(AppStack)() as never;
}
