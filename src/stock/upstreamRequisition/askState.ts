/*
 * Turns the flags and counts of a request into a translated word and a status; a voided request is
 * sorted out first, or it could still pass as waiting or sent.
 */
import { type TextKey, t } from '../../core/texts/i18n';
import { AskState, type UpstreamAsk } from './upstreamAskApi';

/** What became of a request, as a coloured word. */
export function askState({ flag, askFlag, totalNum, sentNum = 0 }: UpstreamAsk) {
  const state = (text: TextKey, status: string) => ({ text: t(text), status });
  if (flag !== 1) return state('voided', 'default');
  if (askFlag === AskState.open) return state('askWaits', 'warning');
  if (!sentNum) return state('askNotSent', 'error');
  return sentNum < totalNum ? state('askPartlySent', 'orange') : state('askSent', 'success');
}
