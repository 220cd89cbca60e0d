import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { captureSession } from '../../core/loading/captureSession';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { OnlinePayInvitation } from '../../finance/onlinePay/OnlinePayInvitation';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerPayPage } from '../pay/CustomerPayPage';
import { settlePayment } from '../pay/settlePayment';
import { tellRefusedPayment } from '../pay/tellRefusedPayment';
import { TimesCardOpenStore } from './TimesCardOpenStore';
import type { TimesCard } from './timesCardApi';

interface Params {
  compId?: number;
  /** Chosen already. */
  card?: TimesCard;
}

/** Sells a card for a number of uses, and stands ready for the next one. */
export const TimesCardOpenScreen = observer(function TimesCardOpenScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { compId, card } = route.params ?? {};
  const [store, setStore] = useState(
    () => new TimesCardOpenStore(compId ? { id: compId } : undefined, card),
  );
  const [count, setCount] = useState(0);

  // One that isn't sold any more makes room for another.
  const isFixed = Boolean(card && store.card);
  const chooseCard = () =>
    navigation.navigate('TimesCardListScreen', {
      onSelect: (chosen: TimesCard) => store.setCard(chosen),
    });

  async function confirm() {
    const isSameSession = captureSession();
    const isOpen = () =>
      isSameSession() && navigation.getState().routes.some(({ key }) => key === route.key);
    try {
      const { data, isPaid } = await settlePayment(store);
      if (!isOpen()) return;
      // What is still to be paid is paid there.
      if (!isPaid) return navigation.replace('TimesCardOpenDetailScreen', { billId: data.val });
      const extraInfo = { title: store.card?.title ?? '', useTimes: 0 };
      const { routes } = navigation.getState();
      const own = routes.findIndex(({ key }) => key === route.key);
      navigation.navigate('BillSuccessScreen', {
        type: BillType.TIMES_CARD,
        subtype: BillSubType.TIMES_CARD_OPEN,
        data: Object.assign(data, { extraInfo }),
        successBackScreen: routes[own - 1]?.name,
        ...NavigationUtl.put(navigation),
      });
      setStore(new TimesCardOpenStore(compId ? store.party : undefined, card));
      setCount(count + 1);
    } catch (error) {
      if (isSameSession()) tellRefusedPayment(error);
    }
  }

  return (
    <CustomerPayPage
      {...props}
      key={count}
      store={store}
      title={t('openTimesCard')}
      onConfirm={confirm}
    >
      <SeparatorLine height={10} transparent />
      <FormEditorCell
        title={t('timesCard')}
        required
        value={store.card?.title}
        placeholder={t('pleaseSelTimesCard')}
        readOnly={isFixed}
        onPress={isFixed ? undefined : chooseCard}
        showSeparator
      />
      <FormEditorCell title={t('usesBought')} value={store.card?.times} readOnly showSeparator />
      <FormEditorCell
        title={t('timesCardPrice')}
        value={store.card && moneyText(store.card.price)}
        readOnly
      />
      <OnlinePayInvitation />
    </CustomerPayPage>
  );
});
