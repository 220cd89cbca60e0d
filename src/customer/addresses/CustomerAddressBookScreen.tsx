import { StackActions } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CareCard } from '../care/CareCard';
import { CareListPage } from '../care/CareListPage';
import {
  areaText,
  type CustomerAddress,
  CustomerAddressBookStore,
} from './CustomerAddressBookStore';

interface Params {
  compId: number;
  /** A parcel needs one of them: the one that is tapped, or was just added. */
  onChoose?: (address: CustomerAddress) => void;
  disabledEdit?: boolean;
}

/** Where a customer gets his parcels. */
export function CustomerAddressBookScreen(props: ScreenProps<Params>) {
  const { compId } = props.route.params;
  return <Page key={compId} {...props} />;
}

function Page({ navigation, route }: ScreenProps<Params>) {
  const { compId, onChoose, disabledEdit } = route.params;
  const [store] = useState(() => new CustomerAddressBookStore(compId));
  const mayEdit = !disabledEdit && PermissionSvc.hasPermission(Features.customer.add);
  const edit = (address?: CustomerAddress) =>
    navigation.navigate('CustomerAddressEditScreen', {
      store,
      address,
      onSaved: address ? undefined : (added: CustomerAddress) => onChoose && choose(added),
    });
  function choose(address: CustomerAddress) {
    onChoose?.(address);
    // The page of a new address may still lie over this one: that closes by itself.
    const target = navigation.getState().key;
    navigation.dispatch({ ...StackActions.pop(), source: route.key, target });
  }
  return (
    <CareListPage
      title={t('customerAddresses')}
      store={store}
      emptyText={t('noAddressYet')}
      addText={t('addAddress')}
      onAdd={mayEdit ? () => edit() : undefined}
      renderItem={({ item }) => (
        <AddressCard
          address={item}
          onChoose={onChoose && (() => choose(item))}
          onEdit={mayEdit ? () => edit(item) : undefined}
        />
      )}
    />
  );
}

interface CardProps {
  address: CustomerAddress;
  onChoose?: () => void;
  onEdit?: () => void;
}

function AddressCard({ address, onChoose, onEdit }: CardProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { contactName, contactPhone, detailAddress, isDefault } = address;
  const seesNumber = PermissionSvc.hasPermission(Features.customer.checkPhone);
  return (
    <CareCard
      actions={onEdit && [{ text: t('edit'), onPress: onEdit }]}
      head={
        <>
          <Text style={styles.name} numberOfLines={1}>
            {contactName}
          </Text>
          <Text style={styles.phone}>{seesNumber ? contactPhone : HIDDEN}</Text>
          {Number(isDefault) === 1 ? <Text style={styles.tag}>{t('defaultAddress')}</Text> : null}
        </>
      }
    >
      <TouchableOpacity
        disabled={!onChoose}
        accessibilityRole={onChoose && 'button'}
        onPress={onChoose}
      >
        <Text style={styles.address}>
          {[areaText(address), detailAddress].filter(Boolean).join(' ')}
        </Text>
      </TouchableOpacity>
    </CareCard>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    name: { ...text.name, flexShrink: 1 },
    phone: text.body,
    tag: text.tag,
    address: text.body,
  });
}
