import type { ComponentType } from 'react';
import { isDuoNavigatorCapableAtLaunch } from '../duo/isDuoNavigatorCapableAtLaunch';
import { createAppStack, fullScreen } from './createAppStack';
import { mainScreens } from './mainScreens';

const Stack = createAppStack();

function PhoneStack() {
  return (
    <Stack.Navigator initialRouteName="IndexTabScreen" screenOptions={fullScreen}>
      {mainScreens(Stack.Screen as never)}
    </Stack.Navigator>
  );
}

let Drawn: ComponentType = PhoneStack;

/** Phones never load the panes. Elsewhere they must be there before the first screen is opened. */
export async function prepareMainStack() {
  if (isDuoNavigatorCapableAtLaunch) Drawn = (await import('./WideMainStack')).WideMainStack;
}

/** All screens of the shop's business, above its home page. */
export const MainStack = () => <Drawn />;
