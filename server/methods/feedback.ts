/*
 * Saves what `everybody` may send as a `feedback` record, wrapped in `once`.
 */
import { once } from '../once';
import { save } from '../record';
import { allow, everybody } from '../rights';
import type { Handler } from '../session';

export default {
  'vx-rofa-feedback-save': allow(everybody, once(save('feedback'))),
} satisfies Record<string, Handler>;
