import { isDuoNavigatorCapableAtLaunch } from '../duo/isDuoNavigatorCapableAtLaunch';
import { createAppStack, fullScreen } from './createAppStack';
import { mainScreens } from './mainScreens';
import { WaitingComponent } from './WaitingComponent';

const Stack = createAppStack();

function PhoneStack() {
  return (
    <Stack.Navigator initialRouteName="IndexTabScreen" screenOptions={fullScreen}>
      {mainScreens(Stack.Screen as never)}
    </Stack.Navigator>
  );
}

const WideStack = WaitingComponent(async () => (await import('./WideMainStack')).WideMainStack);

/** All screens of the shop's business, above its home page. Phones never load the panes. */
export const MainStack = isDuoNavigatorCapableAtLaunch ? WideStack : PhoneStack;
