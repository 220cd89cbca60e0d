import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { FormFooter } from '../../components/form/FormFooter';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { RoleParamKeys } from '../../core/parameters/RoleParamKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BillCustomer } from '../editor/BillCustomer';
import { BillRemark } from '../editorPage/BillRemark';
import { OperatorRow } from '../editorPage/OperatorRow';
import type { SaleBillDetailsStore } from './SaleBillDetailsStore';
import { SaleParticularsStore } from './SaleParticularsStore';

interface Params {
  /** The sale on the page before. */
  details: SaleBillDetailsStore;
}

/** Corrects a sale with offers, of which goods and prices stay as they are: often its customer tells who she is only after she has paid. */
export const SaleParticularsScreen = observer(function SaleParticularsScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new SaleParticularsStore(route.params.details));
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  const isFixed = stores.commonStore.roleParams[RoleParamKeys.MODIFY_SELECT_CUSTOMER] === '1';

  useEffect(() => {
    store.load().catch(showError);
  }, [store]);

  const chooseCustomer = () =>
    navigation.navigate('CustomerSelection', {
      type: 'customer',
      itemSelectedHandler: (chosen?: BillCustomer) => store.choose(chosen),
    });

  async function save() {
    try {
      await withLoading(() => store.save());
      Toast.success(t('saveSuccess'));
      EventBus.emit(EventTypes.SYNC_SALE);
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute navigationTitleItem={t('edit')} onLeftClickHandler={leave} />
      <ScrollView keyboardShouldPersistTaps="handled">
        <Text style={styles.note}>{t('offerBillParticulars')}</Text>
        <View style={styles.rows}>
          <FormEditorBaseCell1
            title={t('customer')}
            value={store.customer?.name}
            placeholder={t('chooseCustomer')}
            showSeparator
            onPress={isFixed ? undefined : chooseCustomer}
          />
          <OperatorRow
            navigation={navigation}
            name={store.staffNames}
            isSaved
            onSelect={(staff) => store.setStaff(staff)}
          />
          <BillRemark store={store} />
        </View>
      </ScrollView>
      <FormFooter text={t('save')} disabled={!store.hasChanges} onClick={save} />
    </DuoContentSafeAreaView>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    note: { ...texts(theme).note, paddingHorizontal: 16, paddingVertical: 12 },
    rows: { backgroundColor: theme.colors.qk_secondaryBackgroundColor },
  });
}
