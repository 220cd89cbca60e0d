interface State {
  index?: number;
  routes?: { name: string; state?: State }[];
}

/** Whether a page is left because the login has ended: nothing may hold that up with a question. */
export function isDuoForcedAuthExit(
  rootState: State | undefined,
  accountCurrent: boolean,
): boolean {
  if (!accountCurrent) return true;
  const front = rootState?.routes?.[rootState.index ?? -1];
  if (!front) return false;
  return front.name === 'AuthStack' || isDuoForcedAuthExit(front.state, accountCurrent);
}
