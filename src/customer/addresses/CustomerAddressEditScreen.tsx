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
import { contactIn } from './contactIn';
import { beginAddress, takeContact } from './fillAddress';

interface Params {
  store: CustomerAddressBookStore;
  /** Unset for a new one. */
  address?: CustomerAddress;
  onSaved?: (address: Partial<CustomerAddress>) => void;
}

/** What comes at once is hardly typed. */
const PASTED_LENGTH = 10;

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

  function take(field: 'contactName' | 'contactPhone', text: string) {
    const contact = contactIn(text);
    if (!contact) return change({ [field]: text });
    takeContact(form, contact);
    return { errorMessage: '', echoValue: contact[field] };
  }

  function write(detailAddress: string) {
    const isPasted = detailAddress.length - (record.detailAddress?.length ?? 0) >= PASTED_LENGTH;
    const contact = isPasted && contactIn(detailAddress);
    if (contact) takeContact(form, contact);
    else change({ detailAddress });
  }

  return (
    <CareEditorPage
      {...props}
      title={t(address ? 'editAddress' : 'addAddress')}
      hasChanges={() => form.hasChanges}
      load={async () => address || beginAddress(form, store.custId)}
      fault={() => addressFault(form.record)}
      save={async () => {
        const fields = address ? form.changes : form.record;
        await store.save({ ...fields, id: address?.id }, saveKey);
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
        value={record.contactName}
        placeholder={t('inputContactName')}
        onValueChange={(text) => take('contactName', text)}
      />
      <SeparatorLine />
      <FormEditorCell
        title={t('phone')}
        required
        type="phone"
        readOnly={!seesNumber}
        value={seesNumber ? record.contactPhone : HIDDEN}
        placeholder={t('inputContactPhone')}
        onValueChange={(text) => take('contactPhone', text)}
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
        onChangeText={write}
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
