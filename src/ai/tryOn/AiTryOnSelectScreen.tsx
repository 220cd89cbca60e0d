import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CheckBoxText } from '../../components/form/CheckBoxText';
import { Touchable } from '../../components/form/Touchable';
import { PagedList } from '../../components/list/PagedList';
import { TickedBar } from '../../components/list/TickedBar';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { GoodsItemView } from '../../goods/picker/GoodsItemView';
import { GoodsSelectionContext } from '../../goods/picker/useGoodsSelectionStore';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AiTryOnSelectStore } from './AiTryOnSelectStore';
import { AiTryOnShareModal } from './AiTryOnShareModal';
import { formatCost, shareImage } from './aiTryOnUtils';
import { EmptyView } from './EmptyView';
import { FilterHeader } from './FilterHeader';
import { NoPicturesNote } from './NoPicturesNote';
import { openRecharge } from './openRecharge';
import { ShareConfirmDialog } from './ShareConfirmDialog';
import { TryOnGoodsCell } from './TryOnGoodsCell';

const GAP = 12;
const NARROWEST = 150;

/** Brings the chosen goods to customers, who see themselves wearing them. */
async function share(store: AiTryOnSelectStore, most: number, mostPerCustomer: number) {
  const { firstSelected } = store;
  const picture = firstSelected ? shareImage(firstSelected) : '';
  const type = AppConfig.IS_PRODUCT_ENV ? '0' : '2';
  try {
    const card = await withLoading(() =>
      store.prepareShareParam(type, picture, '', most, mostPerCustomer),
    );
    AiTryOnShareModal.showCard(card, { shopName: stores.userStore.user?.shopName });
  } catch (error) {
    showError(error);
  }
}

export const AiTryOnSelectScreen = observer(function AiTryOnSelectScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new AiTryOnSelectStore());
  const { width } = useLayout();
  const columns = Math.max(2, Math.floor((width - GAP) / (NARROWEST + GAP)));
  const cellWidth = Math.floor((width - GAP) / columns) - GAP;

  const isEmpty = store.isNoMoreData && !store.isReloading && !store.hasFailed;

  useEffect(() => {
    store.loadShowsPrice();
    // Whoever comes back from paying has more than before.
    const load = () => store.loadBalance().catch(() => undefined);
    load();
    return navigation.addListener('focus', load);
  }, [navigation, store]);

  function openRecords() {
    const mayOpen = PermissionSvc.hasPermissionAndShowMessage(Features.customer.query);
    if (mayOpen) navigation.navigate('AiTryOnRecordScreen');
  }

  function confirm() {
    if (!store.ticked.size) return Toast.show(t('aiTryOnSelectFirst'));
    ShareConfirmDialog.ask({
      onConfirm: (most, mostPerCustomer) => share(store, most, mostPerCustomer),
      onRecharge: () => openRecharge(navigation),
    }).catch(showError);
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('aiTryOn')}
        navigationRightItem={t('aiTryOnRecords')}
        onRightClickHandler={openRecords}
      />
      <DuoContentSafeAreaView style={styles.page}>
        <NoPicturesNote />
        <FilterHeader store={store} navigation={navigation} />
        <View style={styles.settings}>
          <CheckBoxText
            text={t('aiTryOnShowPrice')}
            value={store.showsPrice}
            onValueChange={() => store.setShowsPrice(!store.showsPrice)}
          />
          <Touchable
            role="button"
            hitSlop={10}
            style={styles.credits}
            onPress={() => openRecharge(navigation)}
          >
            {store.balance === undefined ? null : (
              <Text style={styles.note}>
                {t('aiTryOnBalance', { num: formatCost(store.balance) })}
              </Text>
            )}
            <Text style={styles.link}>{t('aiTryOnRecharge')}</Text>
          </Touchable>
        </View>
        <View style={styles.page}>
          <PagedList
            key={`cols-${columns}`}
            store={store}
            numColumns={columns}
            columnWrapperStyle={styles.row}
            ItemSeparatorComponent={undefined}
            keyboardShouldPersistTaps="handled"
            {...(isEmpty && { ListEmptyComponent: <EmptyView /> })}
            renderItem={({ item }) => (
              <TryOnGoodsCell store={store} goods={item} width={cellWidth} />
            )}
          />
        </View>
        <TickedBar
          ticked={store.ticked}
          rows={store.dataSource}
          all="none"
          action={t('aiTryOnShare')}
          onPress={confirm}
          renderItem={({ item }) => (
            <GoodsSelectionContext value={store}>
              <GoodsItemView goods={item} />
            </GoodsSelectionContext>
          )}
        />
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    settings: {
      minHeight: 44,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
    },
    credits: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    note: text.note,
    link: text.link,
    row: { gap: GAP, paddingHorizontal: GAP, paddingBottom: GAP },
  });
}
