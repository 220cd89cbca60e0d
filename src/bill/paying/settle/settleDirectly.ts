import { AppAlert } from '../../../components/popup/AppAlert';
import { t } from '../../../core/texts/i18n';
import { isUnclear } from '../../../net/isUnclear';
import type { KZError } from '../../../net/KZError';
import { hasEnded } from '../../saveRefusals';
import { askToSaveAgain } from './askToSaveAgain';
import { type PaidOff, type Settlement, settleBill } from './settleBill';

/** Saves a bill without a page for its payment. Gives nothing when the user knows why it isn't saved. */
export async function settleDirectly(settlement: Settlement): Promise<PaidOff | undefined> {
  try {
    return await settleBill(settlement);
  } catch (error) {
    if (isUnclear(error as KZError)) {
      return (await askToSaveAgain()) ? settleDirectly(settlement) : undefined;
    }
    if (hasEnded(error as KZError)) throw error;
    // Whoever declined something himself gets no message.
    const { message } = error as Error;
    if (message) AppAlert.alert(t('billNotSaved'), message);
    return undefined;
  }
}
