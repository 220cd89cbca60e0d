import type { NavigationState, PartialState } from '@react-navigation/native';

type State = NavigationState | PartialState<NavigationState>;

const frontOf = ({ index, routes }: State) => index ?? routes.length - 1;

const ownSteps = (state: State) =>
  state.type === 'stack' ? frontOf(state) : (state.history?.length ?? 1) - 1;

/** How many times the user can go back from here. */
export function backSteps(state?: State): number {
  return state ? ownSteps(state) + backSteps(state.routes[frontOf(state)]?.state) : 0;
}

/** The navigator that takes the next of these steps. */
export function nextBackOf(state?: State): string | undefined {
  if (!state) return undefined;
  return (
    nextBackOf(state.routes[frontOf(state)]?.state) ?? (ownSteps(state) ? state.key : undefined)
  );
}
