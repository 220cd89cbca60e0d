/*
 * Turns a step event into one line of text: the event's own text first, then the translated name
 * of a known step, then the raw name.
 */
import { type TextKey, t } from '../../core/texts/i18n';
import type { StepEvent } from './assistantTypes';

const STEPS: Record<string, TextKey> = {
  understanding: 'assistantUnderstanding',
  planned: 'assistantPlanned',
  querying: 'assistantQuerying',
  rendering: 'assistantRendering',
};

const textOf = (detail: object) => {
  const { text } = detail as { text?: unknown };
  return typeof text === 'string' ? text.trim() : '';
};

function detailText(data: unknown) {
  if (typeof data === 'object' && data) return textOf(data);
  if (typeof data !== 'string') return '';
  try {
    const parsed: unknown = JSON.parse(data);
    // An array or an object without a text ends here as empty; a bare JSON number or null goes on
    // and is shown as written.
    if (typeof parsed === 'object' && parsed) return textOf(parsed);
  } catch {
    // The detail is the text itself.
  }
  return data.trim();
}

/** What the user reads about a step of the agent. */
export function normalizeAgentStepLabel({ data, step }: StepEvent) {
  const name = String(step ?? '').trim();
  // Object.hasOwn keeps a step called "constructor" from finding what every object inherits.
  return detailText(data) || (Object.hasOwn(STEPS, name) ? t(STEPS[name]) : name);
}
