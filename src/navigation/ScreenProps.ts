import type { ParamListBase, RouteProp } from '@react-navigation/native';
import type { StackNavigationProp } from '@react-navigation/stack';
import type { ComponentType } from 'react';

// biome-ignore lint/suspicious/noExplicitAny: each screen has parameters of its own
type Any = any;

/** A screen with whatever parameters. */
export type Screen = ComponentType<Any>;

/** What a screen receives; `Params` are the parameters that its openers pass. */
export interface ScreenProps<Params = Any> {
  navigation: StackNavigationProp<ParamListBase>;
  route: Omit<RouteProp<ParamListBase>, 'params'> & { params: Params };
}
