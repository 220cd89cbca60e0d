import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CareCard, CareValue } from '../care/CareCard';
import { CareListPage } from '../care/CareListPage';
import { removeRecord } from '../care/removeRecord';
import { FOLLOW_UP_WAYS, type FollowUp, FollowUpListStore } from './FollowUpListStore';

interface Params {
  custId: number;
  disabledEdit?: boolean;
}

/** When somebody spoke with a customer, and about what. */
export function FollowUpListScreen(props: ScreenProps<Params>) {
  const { custId } = props.route.params;
  return <Page key={custId} {...props} />;
}

function Page({ navigation, route }: ScreenProps<Params>) {
  const [store] = useState(() => new FollowUpListStore(route.params.custId));
  const may = (right: string) => !route.params.disabledEdit && PermissionSvc.hasPermission(right);
  const mayWrite = may(Features.customer.query);
  const mayRemove = may(Features.customer.add);
  const edit = (followUp?: FollowUp) =>
    navigation.navigate('FollowUpEditScreen', { list: store, followUp });
  return (
    <CareListPage
      title={t('followUps')}
      store={store}
      emptyText={t('noFollowUp')}
      addText={t('addFollowUp')}
      onAdd={mayWrite ? () => edit() : undefined}
      renderItem={({ item }) => (
        <FollowUpCardItem
          item={item}
          onEdit={mayWrite ? () => edit(item) : undefined}
          onRemove={
            mayRemove ? () => removeRecord(nameOf(item), () => store.softDelete(item)) : undefined
          }
        />
      )}
    />
  );
}

const wayOf = ({ type }: FollowUp) => {
  const way = FOLLOW_UP_WAYS[Number(type) - 1];
  return way ? t(way) : '';
};
const nameOf = (item: FollowUp) => `${DateUtl.dateText(item.createdDate)} ${wayOf(item)}`;

interface CardProps {
  item: FollowUp;
  onEdit?: () => void;
  onRemove?: () => void;
}

function FollowUpCardItem({ item, onEdit, onRemove }: CardProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { createdDate, content, vxCaption, vxDocCaptions } = item;
  const photos = [vxDocCaptions?.docIds ?? []].flat();
  return (
    <CareCard
      actions={[
        ...(onEdit ? [{ text: t('edit'), onPress: onEdit }] : []),
        ...(onRemove ? [{ text: t('delete'), onPress: onRemove }] : []),
      ]}
      head={<Text style={styles.day}>{DateUtl.dateTimeText(createdDate)}</Text>}
    >
      <CareValue title={t('followUpWay')} value={wayOf(item)} />
      <CareValue title={t('followUpStaff')} value={vxCaption?.staffId} />
      <CareValue title={t('followUpContent')} value={content} />
      {photos.length ? (
        <View style={styles.photos}>
          {photos.map((photo) => (
            <KZImageView
              key={photo.org?.[0]}
              style={styles.photo}
              source={getUrlFromAllByHeight.getCoverFormDocVxCaption(photo)}
              orgPhotos={getUrlFromAllByHeight.getOrgPhotosFormDocVxCaption(photo)}
            />
          ))}
        </View>
      ) : null}
    </CareCard>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    day: texts(theme).heading,
    photos: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    photo: { width: 32, height: 32, borderRadius: 4 },
  });
}
