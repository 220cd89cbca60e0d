import { createSideTabNavigator } from '../navigation/createSideTabNavigator';
import { UnavailableScreen } from '../navigation/UnavailableScreen';

const Tab = createSideTabNavigator();

/** The pages between which the user switches at home. */
export function IndexTabScreen() {
  return (
    <Tab.Navigator>
      <Tab.Screen name="IndexScreen" component={UnavailableScreen} />
    </Tab.Navigator>
  );
}
