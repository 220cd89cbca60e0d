import { allow, everybody } from '../../core/people/rights';
import type { Handler } from '../../core/people/session';
import { save } from '../../core/records/record';

export default {
  'vx-rofa-feedback-save': allow(everybody, save('feedback', 'module content')),
} satisfies Record<string, Handler>;
