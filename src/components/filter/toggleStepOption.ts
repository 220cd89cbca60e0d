import type { StepOption, StepSection } from './FilterBarModel';
import { toggleBranch } from './toggleBranch';

/** Ticks or unticks an option together with all below it. The entry for "all" stands alone. */
export function toggleStepOption(
  sections: StepSection[],
  ticked: StepOption[],
  option: StepOption,
): StepOption[] {
  const keyOf = ({ key }: StepOption) => String(key);
  return toggleBranch(ticked, option, {
    keyOf,
    childrenOf(other) {
      const section = sections.find(({ parent }) => keyOf(parent) === keyOf(other));
      return section ? section.data : (other.subData ?? []);
    },
    isAll: (other) => keyOf(other) === '-1',
  });
}
