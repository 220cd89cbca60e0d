import { entries } from '../../components/form/endEditing';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/texts/i18n';

/**
 * A press on a button that pays is meant for what the page says as it begins. If it ends an entry, and so
 * changes that, it does only this; the next one pays.
 */
export class MeantPress {
  private seen?: { payment: string; refusals: number };

  /** `payment` says how much goes where; nothing as long as nobody has said it. */
  constructor(private readonly payment: () => string) {}

  /** For the button's `onPressIn`. */
  begin = () => {
    this.seen = { payment: this.payment(), refusals: entries.refusals };
  };

  /** Asked when the entry has ended. */
  isOutdated() {
    const { seen } = this;
    this.seen = undefined;
    if (!seen) return false;
    // The field itself says why it was refused.
    if (seen.refusals !== entries.refusals) return true;
    const hasChanged = seen.payment !== '' && seen.payment !== this.payment();
    if (hasChanged) Toast.show(t('paymentChanged'));
    return hasChanged;
  }
}
