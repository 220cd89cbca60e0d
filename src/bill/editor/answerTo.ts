import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import { findAnswer } from '../../net/findAnswer';
import type { ServerResponse } from '../../net/NetClient';
import { timers } from '../../platform/timers';
import type { SaleFormMain } from '../saleForm';
import type { SaveReply } from './BillApiSvc';

const PATIENCE_MS = 8000;

/** The answer to a save. One that got lost never comes: after a while the server is asked whether it has the bill. */
export async function answerTo(
  save: Promise<ServerResponse<SaveReply>>,
  bill: SaleFormMain,
): Promise<ServerResponse<SaveReply>> {
  const answer = await Promise.race([save, timers.sleep(PATIENCE_MS)]);
  if (answer) return answer;
  const seek = () => Promise.race([save, findAnswer(bill)]);
  return (await withLoading(seek, t('saveIsSought'))) ?? answerTo(save, bill);
}
