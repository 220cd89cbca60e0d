import { once } from '../../core/once';
import { save } from '../../core/record';
import { allow, everybody } from '../../core/rights';
import type { Handler } from '../../core/session';

export default {
  'vx-rofa-feedback-save': allow(everybody, once(save('feedback'))),
} satisfies Record<string, Handler>;
