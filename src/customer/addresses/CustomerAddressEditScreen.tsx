import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { RemarkView } from '../../components/form/RemarkView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useAreaNames } from '../../components/picker/useAreaNames';
import { useAreaPicker } from '../../components/picker/useAreaPicker';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { SaveKey } from '../../core/saving/SaveKey';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CareEditorPage } from '../care/CareEditorPage';
import { RecordForm } from '../care/RecordForm';
import {
  addressFault,
  asksForArea,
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
  const { store, address, onSaved } = props.route.params;
  const [form] = useState(() => new RecordForm<CustomerAddress>(address));
  const [saveKey] = useState(() => new SaveKey(`address of ${store.custId}`));
  const chooseArea = useAreaPicker();
  const { record, change } = form;
  const { province = '', city = '', district = '' } = record;
  const areaNames = useAreaNames([province, city, district]);
  // Whoever may not see a number changes the rest around it.
  const seesNumber = !address || PermissionSvc.hasPermission(Features.customer.checkPhone);

  return (
    <CareEditorPage
      {...props}
      title={t(address ? 'editAddress' : 'addAddress')}
      hasChanges={() => form.hasChanges}
      fault={() => addressFault(form.record)}
      save={async () => {
        await store.save({ ...form.changes, id: address?.id }, saveKey);
        form.finish();
      }}
      onSaved={() => onSaved?.(form.record)}
      remove={
        address && {
          text: t('deleteAddress'),
          question: t('confirmDeleteAddress'),
          work: async () => {
            await store.softDelete(address);
            form.finish();
          },
        }
      }
    >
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
        value={seesNumber ? record.contactPhone : HIDDEN}
        placeholder={t('inputContactPhone')}
        onValueChange={(contactPhone) => change({ contactPhone })}
      />
      <SeparatorLine />
      {province || asksForArea() ? (
        <>
          <FormEditorCell
            title={t('receiverArea')}
            required
            value={areaNames.filter(Boolean).join(' ')}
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
        </>
      ) : null}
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
    </CareEditorPage>
  );
});
