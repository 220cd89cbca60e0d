import { createAppStack, fullScreen } from './createAppStack';
import { routesOf } from './routeRegistry';
import type { Screen } from './ScreenProps';
import { UnavailableScreen } from './UnavailableScreen';
import { WaitingComponent } from './WaitingComponent';

const Root = createAppStack();
const Login = createAppStack();

const DrawerScreen = WaitingComponent(async () => (await import('./DrawerScreen')).DrawerScreen);

const entrances = ['LaunchScreen', 'AuthStack', 'IndustryScreen', 'DrawerScreen'];

/** Shows the way into the application or the shop's business, never one above the other. */
export function SwitchNavigator() {
  return (
    <Root.Navigator
      initialRouteName="LaunchScreen"
      entrances={entrances}
      screenOptions={fullScreen}
    >
      {routesOf('start').map(([name, { screen, navigationOptions }]) => (
        <Root.Screen key={name} name={name} component={screen} options={navigationOptions} />
      ))}
      <Root.Screen name="AuthStack" component={AuthStack} />
      <Root.Screen name="DrawerScreen" component={DrawerScreen} />
      <Root.Screen name="UnavailableScreen" component={UnavailableScreen as Screen} />
    </Root.Navigator>
  );
}

function AuthStack() {
  return (
    <Login.Navigator screenOptions={fullScreen}>
      {routesOf('login').map(([name, { screen, navigationOptions }]) => (
        <Login.Screen key={name} name={name} component={screen} options={navigationOptions} />
      ))}
    </Login.Navigator>
  );
}
