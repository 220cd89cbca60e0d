import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import { OperatorRow } from '../../bill/editorPage/OperatorRow';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { RemarkView } from '../../components/form/RemarkView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CustomerItem } from '../CustomerItem';
import type { CustomerTimesCard } from './timesCardApi';
import { UseTimesCardStore } from './UseTimesCardStore';

interface Params {
  enableEdit?: boolean;
  /** The card with which the customer has come. */
  cardItem?: CustomerTimesCard;
}

/** A customer comes with his card for a number of uses. */
export const UseTimesCardScreen = observer(function UseTimesCardScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const { cardItem, enableEdit = !cardItem } = route.params ?? {};
  const begin = () => new UseTimesCardStore(enableEdit, cardItem);
  const [store, setStore] = useState(begin);
  const page = useDuoNewbieActivity();
  const isSaving = useRef(false);

  useEffect(() => {
    store.load().catch(showError);
  }, [store]);

  const chooseCard = () => {
    const { customer } = store;
    if (!customer) return chooseCustomer();
    navigation.navigate('CusomerTimesCardScreen', {
      compId: customer.id,
      onSelect(card: CustomerTimesCard) {
        store.setCard(card);
        store.meetCard().catch(showError);
      },
    });
  };

  const chooseCustomer = () =>
    navigation.navigate('CustomerSelection', {
      type: 'customer',
      emptyHidden: true,
      hideAdd: true,
      async itemSelectedHandler(item?: CustomerItem) {
        if (!item) return;
        try {
          const count = await store.setCustomer({ id: item.id, name: item.name });
          if (count === 0) Toast.show(t('noUsableCard'));
          else if (count) await store.meetCard();
        } catch (error) {
          showError(error);
        }
      },
    });

  async function confirm() {
    endEditing();
    const { fault } = store;
    if (fault) return Toast.show(fault);
    if (isSaving.current) return;
    isSaving.current = true;
    try {
      const data = await withLoading(() => store.save());
      if (!page.valid()) return;
      const { routes } = navigation.getState();
      const own = routes.findIndex(({ key }) => key === route.key);
      navigation.navigate('BillSuccessScreen', {
        type: BillType.TIMES_CARD,
        subtype: BillSubType.TIMES_CARD_USE,
        data,
        successBackScreen: routes[own - 1]?.name,
        ...NavigationUtl.put(navigation),
      });
      setStore(begin());
    } catch (error) {
      showError(error);
    } finally {
      isSaving.current = false;
    }
  }

  const { cardItem: card, customer } = store;
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('useTimesCard')} />
      <DuoContentSafeAreaView>
        <KeyboardAwareScrollView keyboardShouldPersistTaps="handled">
          <SeparatorLine height={10} transparent />
          <FormEditorCell
            title={t('customerName')}
            value={card?.compName ?? customer?.name}
            placeholder={t('selectCustomer')}
            readOnly={!enableEdit}
            onPress={enableEdit ? chooseCustomer : undefined}
            showSeparator
          />
          <FormEditorCell
            title={t('timesCard')}
            value={card?.title}
            placeholder={t('pleaseSelTimesCard')}
            readOnly={!enableEdit}
            onPress={enableEdit ? chooseCard : undefined}
            showSeparator
          />
          <FormEditorCell title={t('tCRemainderTimes')} value={card?.remainTimes} readOnly />
          <SeparatorLine height={10} transparent />
          <FormEditorCell
            title={t('useTimes')}
            type="num"
            value={store.useTimes}
            placeholder={t('inputUseTimes')}
            clearShouldCheckVal
            onValueChangeCheck={(text) => store.faultOf(text)}
            onValueChange={(text) => store.setUseTimes(Number(text))}
            showSeparator
          />
          <OperatorRow
            navigation={navigation}
            name={store.staff?.name}
            onSelect={(staff) => store.setStaff(staff)}
          />
          <RemarkView value={store.rem} onChangeText={(text) => store.setRem(text)} />
        </KeyboardAwareScrollView>
        <FormFooter text={t('sureUseTimesCard')} onClick={confirm} />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});
