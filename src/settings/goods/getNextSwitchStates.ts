export type SwitchStates = Record<string, boolean>;

const CALCULATOR = 'enablePriceCalc';

/** The price calculator stands for itself. Of the rules by which prices follow, one at most is on. */
export function getNextSwitchStates(
  key: string,
  on: boolean,
  states: SwitchStates = {},
): SwitchStates {
  if (key === CALCULATOR) return { ...states, [key]: on };
  const rules = Object.keys(states).filter((other) => other !== CALCULATOR);
  return {
    ...Object.fromEntries(rules.map((rule) => [rule, false])),
    [key]: on,
    [CALCULATOR]: states[CALCULATOR] ?? false,
  };
}
