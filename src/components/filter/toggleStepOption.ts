import type { StepOption, StepSection } from './FilterBarModel';

const allKey = '-1';

/** Ticks or unticks an option together with all below it. The entry for "all" stands alone. */
export function toggleStepOption(
  sections: StepSection[],
  ticked: StepOption[],
  option: StepOption,
): StepOption[] {
  const same = (a: StepOption) => (b: StepOption) => String(a.key) === String(b.key);
  const below = optionsBelow(sections, option);
  if (ticked.some(same(option))) {
    return ticked.filter((other) => !same(option)(other) && !below.some(same(other)));
  }
  if (String(option.key) === allKey) return [option];
  const kept = ticked.filter((other) => String(other.key) !== allKey);
  return [...kept, option, ...below.filter((sub) => !kept.some(same(sub)))];
}

function optionsBelow(sections: StepSection[], { key }: StepOption): StepOption[] {
  for (const { parent, data } of sections) {
    if (String(parent.key) === String(key)) {
      return data.flatMap((option) => [option, ...(option.subData ?? [])]);
    }
    const found = data.find((option) => String(option.key) === String(key));
    if (found) return found.subData ?? [];
  }
  return [];
}
