import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';

/** Only the owner decides who supplies the shop. */
export function whyNotConnect() {
  if (stores.userStore.isBoss()) return undefined;
  return t('Only the boss of the Quillo can log in to scan the code for batch zero connection');
}
