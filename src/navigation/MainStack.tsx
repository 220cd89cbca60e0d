import { createAppStack, fullScreen } from './createAppStack';
import { modalHosts } from './modalHosts';
import { navigationRef } from './navigationRef';
import { routesOf } from './routeRegistry';

const Stack = createAppStack();

/** All screens of the shop's business, above its home page. */
export function MainStack() {
  const routes = routesOf();
  navigationRef.setAllRoutes([...routes.map(([name]) => name), ...Object.keys(modalHosts)]);
  return (
    <Stack.Navigator initialRouteName="IndexTabScreen" screenOptions={fullScreen}>
      {routes.map(([name, { screen, navigationOptions, isModal }]) => (
        <Stack.Screen
          key={name}
          name={name}
          component={screen}
          options={{ ...navigationOptions, ...(isModal && { presentation: 'transparentModal' }) }}
        />
      ))}
      {Object.entries(modalHosts).map(([name, { screen, options }]) => (
        <Stack.Screen key={name} name={name} component={screen} options={options} />
      ))}
    </Stack.Navigator>
  );
}
