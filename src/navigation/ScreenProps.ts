import type { ParamListBase, RouteProp } from '@react-navigation/native';
import type { StackNavigationProp } from '@react-navigation/stack';

// biome-ignore lint/suspicious/noExplicitAny: a screen that names no parameters may have any
type AnyParams = any;

/** What a screen receives; `Params` are the parameters that its openers pass. */
export interface ScreenProps<Params = AnyParams> {
  navigation: StackNavigationProp<ParamListBase>;
  route: Omit<RouteProp<ParamListBase>, 'params'> & { params: Params };
}
