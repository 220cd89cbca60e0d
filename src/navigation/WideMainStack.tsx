import { inPane } from '../duo/panes/inPane';
import { createPaneStack } from '../duo/panes/PaneStack';
import { fullScreen } from './createAppStack';
import { ErrorBoundary } from './ErrorBoundary';
import { mainScreens } from './mainScreens';
import { routesOf } from './routeRegistry';

const Stack = createPaneStack();

/** The same screens, two of them side by side. */
export function WideMainStack() {
  const Rail = routesOf('rail')[0]?.[1].screen;
  return (
    <Stack.Navigator
      initialRouteName="IndexTabScreen"
      screenOptions={fullScreen}
      renderRail={(pageKey) =>
        Rail && (
          <ErrorBoundary>
            <Rail pageKey={pageKey} />
          </ErrorBoundary>
        )
      }
    >
      {mainScreens(Stack.Screen as never, inPane)}
    </Stack.Navigator>
  );
}
