import { userAlert } from '../../components/popup/userAlert';
import { t } from '../../core/texts/i18n';
import type { KZError } from '../../net/KZError';
import { askMoneyDay } from '../paying/settle/askMoneyDay';
import type { MoneyDay } from '../saleForm';
import { ASKS_MONEY_DAY, NEEDS_CONSENT } from '../saveRefusals';

/**
 * Sends what may do more than the user expects, or move money of an earlier day. The server then says what, or wants to
 * know the day; he answers, or gives up with an error that has nothing to show.
 */
export async function withConsent<Reply>(
  send: (consent: string | undefined, moneyDay: MoneyDay) => Promise<Reply>,
) {
  let consent: string | undefined;
  let moneyDay: MoneyDay = 'ask';
  for (;;) {
    try {
      return await send(consent, moneyDay);
    } catch (error) {
      const { errorCode, message } = error as KZError;
      if (errorCode === ASKS_MONEY_DAY) {
        moneyDay = await askMoneyDay(error as KZError);
      } else if (errorCode === NEEDS_CONSENT) {
        await userAlert({ message, confirmBtnTxt: t('continue') });
        consent = message;
      } else throw error;
    }
  }
}

/** The same for a request that stops something: what hangs on it is asked about first. */
export const stopping =
  <Form extends object, Reply>(stop: (form: Form) => Promise<Reply>) =>
  (form: Form) =>
    withConsent((consent) => stop({ ...form, ...(consent && { consent }) }));
