import { inPane } from '../duo/panes/inPane';
import { createPaneStack } from '../duo/panes/PaneStack';
import { fullScreen } from './createAppStack';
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
      renderRail={(pageKey) => Rail && <Rail pageKey={pageKey} />}
    >
      {mainScreens(Stack.Screen as never, inPane)}
    </Stack.Navigator>
  );
}
