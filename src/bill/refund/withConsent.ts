import { userAlert } from '../../components/popup/userAlert';
import { t } from '../../core/texts/i18n';
import type { KZError } from '../../net/KZError';
import { NEEDS_CONSENT } from '../saveRefusals';

/**
 * Sends what may do more than the user expects. The server then says what, and he agrees, or gives up
 * with an error that has nothing to show.
 */
export async function withConsent<Reply>(send: (consent?: string) => Promise<Reply>) {
  let consent: string | undefined;
  for (;;) {
    try {
      return await send(consent);
    } catch (error) {
      const { errorCode, message } = error as KZError;
      if (errorCode !== NEEDS_CONSENT) throw error;
      await userAlert({ message, confirmBtnTxt: t('continue') });
      consent = message;
    }
  }
}

/** The same for a request that stops something: what hangs on it is asked about first. */
export const stopping =
  <Form extends object, Reply>(stop: (form: Form) => Promise<Reply>) =>
  (form: Form) =>
    withConsent((consent) => stop({ ...form, ...(consent && { consent }) }));
