import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CareCard, CareValue } from '../care/CareCard';
import { CareListPage } from '../care/CareListPage';
import { removeRecord } from '../care/removeRecord';
import { CustomerFileSvc } from '../file/CustomerFileSvc';
import {
  type CustomerProperty,
  getBirthdayStr,
  isBuiltInProperty,
  shownProperties,
} from '../file/customerProperties';
import { PersonPicture } from '../PersonPicture';
import { genderText } from '../page/CustomerPageConfig';
import { FamilyListStore, type FamilyMember } from './FamilyMember';

interface Params {
  custId: number;
  disabledEdit?: boolean;
}

/** A customer's family. */
export function FamilyListScreen(props: ScreenProps<Params>) {
  const { custId } = props.route.params;
  return <Page key={custId} {...props} />;
}

function Page({ navigation, route }: ScreenProps<Params>) {
  const [store] = useState(() => new FamilyListStore(route.params.custId));
  const [properties, setProperties] = useState<CustomerProperty[]>([]);
  const mayEdit = !route.params.disabledEdit && PermissionSvc.hasPermission(Features.customer.add);
  const edit = (id?: number) => navigation.navigate('FamilyMemberEditScreen', { list: store, id });

  useEffect(() => {
    loadInBackground(async () => {
      const view = await CustomerFileSvc.loadView(stores.commonStore.unitId as number);
      setProperties(shownProperties(view));
    });
  }, []);

  const remove = (member: FamilyMember) =>
    removeRecord(member.name ?? '', async () => {
      await store.softDelete(member);
      EventBus.emit(EventTypes.SYNC_FAMILY_MEMBER, { id: member.id });
    });

  return (
    <CareListPage
      title={t('familyMembers')}
      store={store}
      emptyText={t('noFamilyMember')}
      addText={t('addFamilyMember')}
      onAdd={mayEdit ? () => edit() : undefined}
      renderItem={({ item }) => (
        <FamilyCardItem
          item={item}
          properties={properties}
          onEdit={mayEdit ? () => edit(item.id) : undefined}
          onRemove={mayEdit ? () => remove(item) : undefined}
        />
      )}
    />
  );
}

interface CardProps {
  item: FamilyMember;
  /** What the shop notes of people, in its order. */
  properties: CustomerProperty[];
  onEdit?: () => void;
  onRemove?: () => void;
}

const FamilyCardItem = observer(function FamilyCardItem(props: CardProps) {
  const { item, properties, onEdit, onRemove } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, gender, relation, vxCaption, extProps = [], rem } = item;
  const known = properties.flatMap(({ key, name: title, unitName }) => {
    const own = extProps.find(({ propName }) => propName === key)?.propVal;
    const value = isBuiltInProperty(key) ? Number(item[key]) : own;
    return value ? [{ title, value: `${value}${unitName}` }] : [];
  });
  const values = [
    { title: t('birthday'), value: getBirthdayStr(item) },
    { title: t('relationToCustomer'), value: relation },
    { title: t('gender'), value: genderText(gender) },
    ...known,
  ];
  return (
    <CareCard
      actions={[
        ...(onEdit ? [{ text: t('edit'), onPress: onEdit }] : []),
        ...(onRemove ? [{ text: t('delete'), onPress: onRemove }] : []),
      ]}
      head={
        <>
          <PersonPicture name={name} uri={vxCaption?.avatar} gender={gender} size={36} />
          <Text style={styles.name} numberOfLines={1}>
            {name}
          </Text>
        </>
      }
    >
      <View style={styles.grid}>
        {values.map(({ title, value }, index) => (
          <View key={title} style={index % 2 ? styles.cell : styles.wideCell}>
            <CareValue title={title} value={value} />
          </View>
        ))}
      </View>
      {rem ? <CareValue title={t('remark')} value={rem} /> : null}
    </CareCard>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    name: { ...texts(theme).heading, flexShrink: 1 },
    grid: { flexDirection: 'row', flexWrap: 'wrap' },
    wideCell: { width: '58%', paddingRight: 8 },
    cell: { width: '42%' },
  });
}
