import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { RemarkView } from '../../components/form/RemarkView';
import { Touchable } from '../../components/form/Touchable';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useAreaPicker } from '../../components/picker/useAreaPicker';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { SaveKey } from '../../core/SaveKey';
import { createDuoAddressTaskOwner } from '../../duo/createDuoAddressTaskOwner';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RecordForm } from '../care/RecordForm';
import {
  addressFault,
  areaText,
  type CustomerAddress,
  type CustomerAddressBookStore,
} from './CustomerAddressBookStore';

interface Params {
  store: CustomerAddressBookStore;
  /** Unset for a new one. */
  address?: CustomerAddress;
  onSaved?: (address: Partial<CustomerAddress>) => void;
}

/** Adds one of a customer's addresses, changes or deletes it. */
export const CustomerAddressEditScreen = observer(function CustomerAddressEditScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { store, address, onSaved } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [form] = useState(() => new RecordForm<CustomerAddress>(address));
  const [saveKey] = useState(() => new SaveKey());
  const chooseArea = useAreaPicker();
  const activity = useDuoNewbieActivity();
  const owner = useMemo(
    () => createDuoAddressTaskOwner({ activity, close: () => navigation.goBack() }),
    [activity, navigation],
  );
  useEffect(() => owner.dispose, [owner]);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => form.hasChanges });
  const { record, change } = form;
  const { province = '', city = '', district = '' } = record;
  // Whoever may not see a number changes the rest around it.
  const seesNumber = !address || PermissionSvc.hasPermission(Features.customer.checkPhone);

  /** Does it once, and leaves the page if it is still there. */
  async function run(work: () => Promise<unknown>, done: string, receive?: () => void) {
    const task = owner.begin();
    if (!task) return;
    try {
      await withLoading(work);
      form.finish();
      Toast.success(done);
      task.finish(receive);
    } catch (error) {
      if (task.isCurrent()) showError(error);
    } finally {
      task.cancel();
    }
  }

  async function save() {
    endEditing();
    const fault = addressFault(form.record);
    if (fault) {
      Toast.show(fault);
      return;
    }
    await run(
      () => store.save({ ...form.changes, id: address?.id }, saveKey),
      t('saveSuccess'),
      () => onSaved?.(form.record),
    );
  }

  async function remove(known: CustomerAddress) {
    const message = t('confirmDeleteAddress');
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    await run(() => store.softDelete(known), t('deleteSuccess'));
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(address ? 'editAddress' : 'addAddress')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView style={styles.page}>
        <KeyboardAwareScrollView
          bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}
          keyboardShouldPersistTaps="handled"
        >
          <SeparatorLine height={10} transparent />
          <FormEditorCell
            title={t('receiverName')}
            required
            maxLength={50}
            value={record.contactName}
            placeholder={t('inputContactName')}
            onValueChange={(contactName) => change({ contactName })}
          />
          <SeparatorLine />
          <FormEditorCell
            title={t('phone')}
            required
            type="phone"
            maxLength={30}
            readOnly={!seesNumber}
            value={seesNumber ? record.contactPhone : '***'}
            placeholder={t('inputContactPhone')}
            onValueChange={(contactPhone) => change({ contactPhone })}
          />
          <SeparatorLine />
          <FormEditorCell
            title={t('receiverArea')}
            required
            value={areaText(record)}
            placeholder={t('pleaseSelProvOrCity')}
            onPress={() =>
              chooseArea({
                selectedValue: [province, city, district],
                onConfirm: (names) =>
                  change({ province: names[0], city: names[1] ?? '', district: names[2] ?? '' }),
              })
            }
          />
          <SeparatorLine />
          <RemarkView
            value={record.detailAddress}
            maxLength={200}
            placeholder={t('inputDetailAddress')}
            onChangeText={(detailAddress) => change({ detailAddress })}
          />
          <SeparatorLine height={10} transparent />
          <FormSwitchCell
            title={t('setDefaultAddress')}
            value={Number(record.isDefault) === 1}
            onValueChange={(isOn) => change({ isDefault: isOn ? 1 : 0 })}
          />
        </KeyboardAwareScrollView>
        <ConfirmButton style={styles.save} text={t('save')} onClick={save} />
        {address ? (
          <Touchable
            style={styles.delete}
            hitSlop={4}
            accessibilityRole="button"
            onPress={() => remove(address)}
          >
            <Text style={styles.link}>{t('deleteAddress')}</Text>
          </Touchable>
        ) : null}
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </View>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: theme.colors.qk_primaryBackgroundColor },
    save: { marginHorizontal: 16, marginVertical: 10 },
    delete: { height: 40, alignSelf: 'center', justifyContent: 'center' },
    link: texts(theme).link,
  });
}
