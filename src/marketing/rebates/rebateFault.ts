import type { TextKey } from '../../core/texts/i18n';
import { ExecType, type RebateStep } from './rebateRule';

export const MOST_STEPS = 20;

export type StepFaults = Partial<Record<keyof RebateStep, TextKey>>;

const isMoney = (text: string) => /^\d{1,8}(\.\d{1,2})?$/.test(text);

const neighbours = {
  below: 'amountMustBiggerLast',
  above: 'amountMustSmallerNext',
} as const;

/** What keeps the steps from being saved, for each of them. */
export function rebateFaults(execType: number, steps: readonly RebateStep[]): StepFaults[] {
  const text = (step: RebateStep | undefined, field: keyof RebateStep) =>
    String(step?.[field] ?? '');
  if (execType === ExecType.ByProportion) {
    const [step] = steps;
    const percent = Number(step.value);
    const isPercent = isMoney(text(step, 'value')) && percent >= 1 && percent <= 100;
    const isAmount = !text(step, 'num') || isMoney(text(step, 'num'));
    return [
      {
        ...(!isAmount && { num: 'pleaseInputNumber' }),
        ...(!isPercent && { value: 'rebatePercentRange' }),
      },
    ];
  }
  return steps.map((step, index) => {
    const faults: StepFaults = {};
    for (const field of ['num', 'value'] as const) {
      const own = text(step, field);
      const [last, next] = [text(steps[index - 1], field), text(steps[index + 1], field)];
      if (!own) faults[field] = 'moneyCantBeNull';
      else if (!isMoney(own) || !Number(own)) faults[field] = 'priceMustBeAboveZero';
      else if (last && Number(own) <= Number(last)) faults[field] = neighbours.below;
      else if (next && Number(own) >= Number(next)) faults[field] = neighbours.above;
    }
    if (!faults.num && !faults.value && Number(step.value) > Number(step.num)) {
      faults.value = 'rebateAboveAmount';
    }
    return faults;
  });
}

export const hasFaults = (faults: readonly StepFaults[]) =>
  faults.some(({ num, value }) => num || value);
