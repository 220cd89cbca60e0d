/*
 * Folds one step event into the pipeline and returns a new object, so the one passed in stays as
 * it was. Only the last step can be active, because adding one closes the others.
 */
import type { Pipeline, Step, StepEvent } from './assistantTypes';

function done(step: Step, now: number): Step {
  if (step.state === 'done') return step;
  // Started at 1000 and ended at 3500 gives "2.5s"; a clock set back gives "0.0s", not a negative
  // time.
  const seconds = step.startedAt ? Math.max(0, now - step.startedAt) / 1000 : 0;
  return { ...step, state: 'done', time: `${seconds.toFixed(1)}s` };
}

/** A new step ends the one before; one that is told again changes nothing. */
export function nextPipeline(
  pipeline: Pipeline | undefined,
  event: StepEvent,
  label: string,
  now: number,
): Pipeline {
  const known = pipeline?.steps ?? [];
  // The label is part of the key, so the same step with another text counts as new.
  const stepKey = JSON.stringify([String(event.step ?? '').trim(), label]);
  const isKnown = known.some((step) => step.stepKey === stepKey);
  const begun: Step = { label, stepKey, state: 'active', time: '0.0s', startedAt: now };
  return {
    messageId: event.messageId || pipeline?.messageId || '',
    elapsedMs: Number(event.elapsedMs) || 0,
    steps: isKnown ? known : [...known.map((step) => done(step, now)), begun],
  };
}
