import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { Banner } from '../../components/list/Banner';
import { useReading } from '../../components/list/useReading';
import { useRenewal } from '../../components/list/useRenewal';
import { ReportingImage } from '../../components/picture/ReportingImage';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { purchaseMoneyText } from '../purchasePrices';
import { PhotosDetailStore } from './PhotosDetailStore';
import { TicketFlag } from './TicketApiSvc';
import { supplierText } from './TicketSupplier';

const PHOTO_HEIGHT = 420;

/** A photographed ticket with its pictures. */
export const PhotosDetailScreen = observer(function PhotosDetailScreen({
  navigation,
  route,
}: ScreenProps<{ id: number }>) {
  const { id } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PhotosDetailStore(id));
  const { receiptDetails: ticket, dataSource: photos, seen } = store;

  const { unread } = useReading(async () => store.load());

  const renew = useRenewal(() => store.load());

  useEffect(() => EventBus.on(EventTypes.ELECTRONIC_TICKET_SAVED, renew), [renew]);

  const canEdit = ticket && PermissionSvc.hasPermission(Features.purchase.add);
  const { totalMoney } = ticket ?? {};
  const rows = ticket
    ? [
        {
          title: t('provider'),
          value: ticket.suppId === 0 ? '' : supplierText(ticket.vxCaption?.suppId),
        },
        { title: t('purchaseNumber'), value: ticket.totalNum || '' },
        {
          title: t('purchaseAmount'),
          value: totalMoney === 0 ? '' : purchaseMoneyText(totalMoney),
        },
        {
          title: t('ticketState'),
          value: t(ticket.flag === TicketFlag.stored ? 'ticketStored' : 'ticketOpen'),
        },
        { title: t('remark'), value: ticket.rem ?? '' },
      ]
    : [];

  async function remove() {
    const message = t('ticketDeleteConfirm');
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    try {
      await withLoading(() => store.remove(seen));
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('libraryDetail')}
        navigationRightItem={canEdit ? t('edit') : undefined}
        onRightClickHandler={() => navigation.navigate('PhotosEditScreen', { type: 'edit', id })}
      />
      {ticket ? (
        <DuoContentSafeAreaView testID="duo-receipt-content">
          <ScrollView>
            <Banner
              style={styles.photos}
              data={photos}
              autoScroll={false}
              indicatorItemStyle={styles.dot}
              renderItem={(photo, initialIndex) => (
                <TouchableOpacity
                  style={styles.photo}
                  accessibilityRole="button"
                  accessibilityLabel={t('showPicture')}
                  onPress={() =>
                    navigation.navigate('NewImageBrowerScreen', { photos, initialIndex })
                  }
                >
                  <ReportingImage source={photo} style={styles.photo} resizeMode="contain" />
                </TouchableOpacity>
              )}
            />
            <View style={styles.rows}>
              {rows.map(({ title, value }) => (
                <FormEditorCell key={title} title={title} value={value} readOnly showSeparator />
              ))}
            </View>
            {canEdit ? (
              <TouchableOpacity style={styles.remove} accessibilityRole="button" onPress={remove}>
                <Text style={styles.removeText}>{t('delete')}</Text>
              </TouchableOpacity>
            ) : null}
          </ScrollView>
        </DuoContentSafeAreaView>
      ) : (
        unread
      )}
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    photos: { height: PHOTO_HEIGHT, backgroundColor: colors.qk_primaryFillColor },
    photo: { width: '100%', height: PHOTO_HEIGHT },
    // Many a paper is as white as the dots.
    dot: { borderWidth: 1, borderColor: '#00000080' },
    rows: { marginTop: 10 },
    remove: {
      height: 50,
      marginVertical: 10,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    removeText: { ...texts(theme).body, color: colors.qk_redColor },
  });
}
