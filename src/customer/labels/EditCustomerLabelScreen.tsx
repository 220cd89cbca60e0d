import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { known } from '../../components/list/ListBaseStore';
import { PagedList } from '../../components/list/PagedList';
import { SwipeRow } from '../../components/list/SwipeRow';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { LabelCustomer } from '../card/VipCardApi';
import { PersonPicture } from '../PersonPicture';
import { CustomerLabelStore, LabelEvents } from './CustomerLabelStore';
import { labelNameFault } from './CustomerLabelSvc';

interface Params {
  id: number;
  labelName: string;
  store?: CustomerLabelStore;
}

/** Renames a label, and shows whom the shop calls so. */
export const EditCustomerLabelScreen = observer(function EditCustomerLabelScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { params } = route;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(
    () => params.store ?? new CustomerLabelStore(params.id, params.labelName),
  );
  const { customers } = store;
  const mayEdit = PermissionSvc.hasPermission(Features.customer.add);

  useEffect(() => {
    const reload = () => customers.reload().catch(showError);
    return EventBus.on(LabelEvents.editLabelChooseCustomerSave, reload);
  }, [customers]);

  async function change(work: () => Promise<unknown>, done: string) {
    try {
      await withLoading(work);
      Toast.success(done);
      EventBus.emit(LabelEvents.editLabelName);
    } catch (error) {
      showError(error as Error);
    }
  }

  async function remove({ id }: LabelCustomer) {
    const isSure = await asyncConfirmAlert({
      title: t('reminder'),
      message: t('sureDelete'),
      showCancelBtn: true,
    });
    if (isSure) await change(() => store.deleteLabelCustomer(id), t('deleteSuccess'));
  }

  function search(text: string) {
    customers.searchToken = text.trim();
    customers.reload().catch(showError);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('editCusLabel')}
        navigationRightItem={mayEdit ? t('addCus') : undefined}
        onRightClickHandler={() =>
          navigation.navigate('CustomerLabelAddCustomerScrenn', { store, labelId: store.labelId })
        }
      />
      <DuoContentSafeAreaView>
        <FormEditorCell
          title={t('labelName')}
          placeholder={t('cusLabelNameTip', { num: longestName(10) })}
          value={store.labelName}
          readOnly={!mayEdit}
          clearShouldCheckVal
          onValueChangeCheck={labelNameFault}
          onValueChange={(text) => {
            if (text.trim() !== store.labelName) {
              change(() => store.rename(text), t('saveSuccess'));
            }
          }}
        />
        <View style={styles.heading}>
          <Text style={styles.title}>{t('cusInfo')}</Text>
          <Text style={styles.total}>
            {t('customersInTotal', { count: known(!customers.isUnknown, customers.total) })}
          </Text>
        </View>
        <SearchView
          hint={t('searchByNameAndTel')}
          historyKey="EditCustomerLabelScreen"
          onTextChange={search}
        />
        {mayEdit ? (
          <UseGuideView
            title={t('swipeLeftToDelete')}
            storageKey="editCustomerLabel"
            rowCount={customers.dataSource.length}
          />
        ) : null}
        <PagedList
          store={customers}
          estimatedItemSize={64}
          emptyText={t('noCusInfo')}
          renderItem={({ item, index }) => (
            <CustomerRow
              customer={item}
              number={index + 1}
              onRemove={mayEdit ? () => remove(item) : undefined}
            />
          )}
        />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

interface RowProps {
  customer: LabelCustomer & { vxCaption?: { avatar?: string } };
  number: number;
  onRemove?: () => void;
}

function CustomerRow({ customer, number, onRemove }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { userName, mobile, gender, vxCaption } = customer;
  const seesNumber = PermissionSvc.hasPermission(Features.customer.checkPhone);
  const actions = onRemove ? [{ text: t('labelDelete'), onPress: onRemove }] : [];
  return (
    <SwipeRow rightActions={actions}>
      <View style={styles.row}>
        <Text style={styles.number}>{number}</Text>
        <PersonPicture name={userName} uri={vxCaption?.avatar} gender={gender} />
        <Text style={styles.name} numberOfLines={1}>
          {userName}
        </Text>
        <Text style={styles.phone}>
          {seesNumber ? String(mobile ?? '').replaceAll(' ', '') : HIDDEN}
        </Text>
      </View>
    </SwipeRow>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    heading: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      alignItems: 'center',
      marginTop: 10,
      padding: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.heading,
    total: text.note,
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 14,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    number: { ...text.note, minWidth: 20 },
    name: { ...text.name, flex: 1 },
    phone: text.body,
  });
}
