import { allow, everybody } from '../../core/people/rights';
import type { Handler } from '../../core/people/session';
import { once } from '../../core/records/once';
import { save } from '../../core/records/record';

export default {
  'vx-rofa-feedback-save': allow(everybody, once(save('feedback'))),
} satisfies Record<string, Handler>;
