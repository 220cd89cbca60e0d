import { AppAlert } from '../../../components/popup/AppAlert';
import { t } from '../../../core/texts/i18n';
import type { KZError } from '../../../net/KZError';
import type { MoneyDay } from '../../saleForm';
import { ASKS_MONEY_DAY } from '../../saveRefusals';

/**
 * Whether the money by which a bill of an earlier day was changed moves today, or was noted wrongly then. Whoever
 * declines saves nothing.
 */
export const askMoneyDay = (date: string) =>
  new Promise<MoneyDay>((resolve, reject) => {
    const decline = () => reject(new Error(''));
    AppAlert.alert(
      t('whichMoneyDay'),
      t('whichMoneyDayMessage', { date }),
      [
        { text: t('cancel'), onPress: decline },
        { text: t('moneyNotedWrongly'), onPress: () => resolve('then') },
        { text: t('moneyMovedToday'), onPress: () => resolve('today') },
      ],
      { onSuppressed: decline },
    );
  });

/** Sends what may move money of an earlier day, and asks on which day it does as soon as the server wants to know. */
export const askingMoneyDay = <Reply>(date: string, send: (day: MoneyDay) => Promise<Reply>) =>
  send('ask').catch(async (error: KZError) => {
    if (error.errorCode !== ASKS_MONEY_DAY) throw error;
    return send(await askMoneyDay(date));
  });
