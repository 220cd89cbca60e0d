/*
 * Lets everybody send feedback, which is saved as a record with `module` and `content`.
 */
import type { Handlers } from '../../core/forms/handlers';
import { allow, everybody } from '../../core/people/rights';
import { save } from '../../core/records/record';

export default {
  'vx-rofa-feedback-save': allow(everybody, save('feedback', 'module content')),
} satisfies Handlers;
