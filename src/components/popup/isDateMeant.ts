import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { AppAlert } from './AppAlert';

/** The day that somebody meant on a page; he isn't asked again for the next one that he enters there. */
const meant = new WeakMap<object, string>();

/** Of a day that the server refuses, he is asked again. */
export const forgetMeantDay = (page: object) => meant.delete(page);

/** What was there when the books began has been counted with all that had happened before. */
function countedTwice(date: string) {
  const { firstDay, availableAccounts } = stores.accountsStore;
  if (!firstDay || date >= firstDay) return [];
  const canCorrect = availableAccounts.some(({ openingMoney }) => openingMoney !== undefined);
  return [
    t('dayBeforeBooks', { date: firstDay }),
    ...(canCorrect ? [t('correctCountedMoney')] : []),
  ];
}

/**
 * Whoever dates something on another day means it, or has left the page open overnight: then `renewDate`
 * dates it anew. Answers whether to go on.
 */
export function isDateMeant(
  page: object,
  date: string,
  renewDate: () => unknown,
): Promise<boolean> {
  const today = DateUtl.dateStr();
  if (date === today || meant.get(page) === date) return Promise.resolve(true);
  return new Promise((resolve) => {
    const stop = () => resolve(false);
    const goOn = () => {
      meant.set(page, date);
      resolve(true);
    };
    const renew = async () => {
      await renewDate();
      resolve(true);
    };
    const buttons = [
      { text: t('cancel'), onPress: stop },
      { text: t('changeToToday'), onPress: renew },
      { text: t('continue'), onPress: goOn },
    ];
    const message = [t('businessDateDiffers', { date, today }), ...countedTwice(date)];
    AppAlert.alert(t('hint'), message.join('\n'), buttons, { onSuppressed: stop });
  });
}
