import { inPane } from '../duo/panes/inPane';
import { createPaneStack } from '../duo/panes/PaneStack';
import { fullScreen } from './createAppStack';
import { mainScreens } from './mainScreens';

const Stack = createPaneStack();

/** The same screens, two of them side by side. */
export function WideMainStack() {
  return (
    <Stack.Navigator initialRouteName="IndexTabScreen" screenOptions={fullScreen}>
      {mainScreens(Stack.Screen as never, inPane)}
    </Stack.Navigator>
  );
}
