import type { NavigationState, PartialState } from '@react-navigation/native';

/** How many times the user can go back from here. */
export function backSteps(state?: NavigationState | PartialState<NavigationState>): number {
  if (!state) return 0;
  const index = state.index ?? state.routes.length - 1;
  const own = state.type === 'stack' ? index : (state.history?.length ?? 1) - 1;
  return own + backSteps(state.routes[index]?.state);
}
