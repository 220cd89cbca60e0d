import { AppAlert } from '../../../components/popup/AppAlert';
import { t } from '../../../core/texts/i18n';
import type { KZError } from '../../../net/KZError';
import type { MoneyDay } from '../../saleForm';

/**
 * Whether the money by which a bill of an earlier day was changed moves today, or was noted wrongly then. The refusal
 * names the day. Whoever declines saves nothing.
 */
export const askMoneyDay = ({ extErrorInfo }: KZError) =>
  new Promise<MoneyDay>((resolve, reject) => {
    const decline = () => reject(new Error(''));
    AppAlert.alert(
      t('whichMoneyDay'),
      t('whichMoneyDayMessage', { date: extErrorInfo?.data?.proDate ?? '' }),
      [
        { text: t('cancel'), onPress: decline },
        { text: t('moneyNotedWrongly'), onPress: () => resolve('then') },
        { text: t('moneyMovedToday'), onPress: () => resolve('today') },
      ],
      { onSuppressed: decline },
    );
  });
