/*
 * Mounts the given components as screens in a real navigation container, so that a test can move
 * between them. They run on the application's stack router and within its page layout, but are
 * drawn as bare fragments, without headers or transitions. Each call makes a reference of its own
 * and returns it once the container is ready; the shared `navigationRef` isn't attached.
 */
import {
  createNavigatorFactory,
  NavigationContainer,
  useNavigationBuilder,
} from '@react-navigation/native';
import { render, waitFor } from '@testing-library/react';
import { type ComponentType, Fragment, type ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { AppStackRouter, type AppStackRouterOptions } from './AppStackRouter';
import { createNavigationRef } from './navigationRef';
import { pageLayout } from './pageLayout';

/**
 * With these given, the provider draws its children at once; otherwise it would wait for a
 * measurement, which a test's DOM doesn't deliver.
 */
const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

interface Options {
  /** Pages beneath the one on top stay drawn, as they do in the application. */
  keepsBeneath?: boolean;
}

const Stack = createNavigatorFactory(function PlainStack({
  keepsBeneath,
  ...props
}: AppStackRouterOptions & Options & { children: ReactNode }) {
  const { state, descriptors, NavigationContent } = useNavigationBuilder(AppStackRouter, props);
  // With routes A and B, only B is drawn by default: A is unmounted, loses its state, and queries
  // can't find it. With `keepsBeneath` both are in the document.
  const drawn = keepsBeneath ? state.routes : state.routes.slice(-1);
  return (
    <NavigationContent>
      {drawn.map(({ key }) => (
        <Fragment key={key}>{descriptors[key].render()}</Fragment>
      ))}
    </NavigationContent>
  );
})();

/** For tests: these pages by their routes, the first one open. `null` stands for one that shows nothing. */
export async function renderPages(
  pages: Record<string, ComponentType<never> | null>,
  options?: Options,
) {
  const ref = createNavigationRef();
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <NavigationContainer ref={ref as never}>
        <Stack.Navigator screenLayout={pageLayout} {...options}>
          {Object.entries(pages).map(([name, page]) => (
            <Stack.Screen key={name} name={name} component={(page ?? (() => null)) as never} />
          ))}
        </Stack.Navigator>
      </NavigationContainer>
    </SafeAreaProvider>,
  );
  // `waitFor` repeats the check for as long as it throws. The reference drops actions until the
  // container is ready, so a test that navigated earlier would have no effect.
  await waitFor(() => {
    if (!ref.current?.isReady()) throw new Error('The pages are not there yet');
  });
  return ref;
}
