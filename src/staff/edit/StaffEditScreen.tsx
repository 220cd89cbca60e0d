import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { RemarkView } from '../../components/form/RemarkView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { contacts } from '../../platform/contacts';
import type { ContactItem } from '../contacts/contactSections';
import { getContactsPermissions } from '../contacts/getContactsPermissions';
import { isStaffPhone } from '../isStaffPhone';
import type { StaffRecord, StaffStore } from '../StaffStore';
import { StaffEditStore } from './StaffEditStore';

interface Params {
  mode: 'add' | 'edit';
  item: StaffRecord;
  store: StaffStore;
  chainSelectedShop?: object;
  fromAuthStaffAddPosition?: boolean;
  /** Hears of the person who was added. */
  completeHandler?: (staff: StaffItem) => void;
}

/** Adds a member of staff or changes one. */
export const StaffEditScreen = observer(function StaffEditScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { mode, item, store: staffStore, completeHandler, ...choice } = route.params;
  const [form] = useState(() => new StaffEditStore(mode === 'edit' ? item : undefined));
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => form.hasChanges });
  const isSaving = useRef(false);
  const hasPhone = !stores.commonStore.enableAuthWithoutMobile;

  function choosePosition() {
    if (!PermissionSvc.hasPermission(Features.position.query)) {
      return Toast.show(t('noCheckPositionPre'));
    }
    const { chainSelectedShop, fromAuthStaffAddPosition } = choice;
    navigation.push('PositionManageScreen', {
      mode: 'choose',
      chainSelectedShop,
      fromAuthStaffAddPosition,
      result: form.setRole,
    });
  }

  function chooseShop() {
    const options = form.shops.map(({ name }) => name);
    ActionSheet.showActionSheetWithOptions({ title: t('belongShop'), options }, (index) =>
      form.change({ shopId: form.shops[index].id }),
    );
  }

  function takeContact([contact]: ContactItem[]) {
    const { title, phone } = contact;
    const isUsable = hasPhone && isStaffPhone(phone);
    form.change({ staffName: title, ...(isUsable && { staffMobile: phone }) });
    if (phone && !isUsable && hasPhone) Toast.show(t('inputRightPhone'));
  }

  async function importContact() {
    if (!(await getContactsPermissions())) return;
    navigation.navigate('StaffFromAddressScreen', { result: takeContact });
  }

  async function save() {
    if (isSaving.current) return;
    if (!form.staffName.trim()) return Toast.show(t('inputName'));
    if (form.phoneFault) return Toast.show(form.phoneFault);
    if (form.hasRole && !form.staffRoleIds) return Toast.show(t('pleaseSelPosition'));
    isSaving.current = true;
    try {
      const saved = await form.save();
      staffStore.loadAllStaff();
      Toast.show(t('saveSuccess'));
      navigation.goBack();
      if (mode === 'add') completeHandler?.(saved);
    } catch (error) {
      showError(error as Error);
    } finally {
      isSaving.current = false;
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(mode === 'edit' ? 'editStaff' : 'addStaff')}
        navigationRightItem={t('save')}
        onRightClickHandler={save}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <SeparatorLine height={10} transparent />
          <FormEditorCell
            required
            title={t('fullName')}
            placeholder={t('inputName')}
            value={form.staffName}
            maxLength={50}
            onValueChange={(staffName) => form.change({ staffName })}
          />
          {hasPhone ? (
            <FormEditorCell
              title={t('phone')}
              placeholder={t('inputMobile')}
              value={form.staffMobile}
              keyboardType="phone-pad"
              fault={form.phoneFault}
              onValueChange={(staffMobile) => form.change({ staffMobile })}
            />
          ) : null}
          {mode === 'edit' ? (
            <FormSwitchCell
              title={t('isInUse')}
              value={form.isInUse}
              onValueChange={(isInUse) => form.change({ isInUse })}
            />
          ) : null}
          {form.hasRole ? (
            <FormEditorCell
              required
              title={t('duty')}
              placeholder={t('pleaseSelPosition')}
              value={form.roleName}
              onPress={choosePosition}
            />
          ) : null}
          {form.shops.length > 1 ? (
            <FormEditorCell
              required
              title={t('belongShop')}
              value={form.shopName}
              onPress={chooseShop}
            />
          ) : null}
          {mode === 'edit' && stores.shopManageStore.hasMultipleShop ? (
            <ListViewTextArrowCell
              title={t('worksElsewhereToo')}
              value={t('loginAuthorization')}
              tapHandler={() => navigation.navigate('AuthorizationManageScreen')}
            />
          ) : null}
          {contacts.isAvailable ? (
            <ListViewTextArrowCell title={t('addressBookImport')} tapHandler={importContact} />
          ) : null}
          <SeparatorLine height={10} transparent />
          <RemarkView
            value={form.rem}
            maxLength={256}
            onChangeText={(rem) => form.change({ rem })}
          />
        </FormScroll>
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});
