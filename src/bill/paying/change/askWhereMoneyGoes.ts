import { AppAlert } from '../../../components/popup/AppAlert';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { surplusTexts } from '../../editor/payTexts';

interface Surplus {
  money: number;
  name?: string;
  /** What he owes besides: this much of it pays that. */
  debt?: number;
  /** Where he owes nothing. */
  question: 'paidMoreThanDue' | 'cashAboveDue' | 'paidBesideDeposit';
  keep?: string;
  /** What else follows, whatever he answers. */
  note?: string;
  /** Nothing where it can only be taken off the page again. */
  giveBack?: string;
}

/** What somebody has paid too much goes back, or stays with the shop; he may also go back to the payment. */
export function askWhereMoneyGoes(surplus: Surplus) {
  const { money, name = '', debt = 0, question, note, giveBack } = surplus;
  const words = { money: moneyText(money), name, debt: moneyText(debt) };
  const asked = t(debt > 0 ? 'moreThanDueOwing' : question, words);
  const message = note ? `${note}\n${asked}` : asked;
  const { keep = debt > 0 ? surplusTexts(money, debt).join(', ') : t('keepOnBalance') } = surplus;
  return new Promise<'given' | 'kept' | undefined>((resolve) => {
    const cancel = () => resolve(undefined);
    const buttons = [
      ...(giveBack ? [{ text: giveBack, onPress: () => resolve('given') }] : []),
      { text: keep, onPress: () => resolve('kept') },
      { text: t('cancel'), onPress: cancel },
    ];
    AppAlert.alert(t('hint'), message, buttons, { onSuppressed: cancel });
  });
}
