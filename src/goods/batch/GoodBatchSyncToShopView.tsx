import { useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Tick } from '../../components/icons/Tick';
import { SlideModal } from '../../components/picker/SlideModal';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { operation } from '../../net/operation';
import { tellStarted, trackBatch } from './batchActions';
import type { BatchRange, GoodsBatchOptionsStore } from './GoodsBatchOptionsStore';

const syncToOtherShops = operation('vx-dres-syncToOtherShops');

interface Props {
  store: GoodsBatchOptionsStore;
  range: BatchRange;
}

/** The sheet in which shops are chosen that shall have the goods too. */
export const GoodBatchSyncToShopView = {
  show: (props: Props) => SlideModal.show(<SyncToShop {...props} />, { slideModalType: 'bottom' }),
};

function SyncToShop({ store, range }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [selectedShop, setSelectedShop] = useState<(number | string)[]>([]);
  const { shops, shopId } = stores.commonStore;

  const selectShop = (id: number | string) =>
    setSelectedShop((chosen) =>
      chosen.includes(id) ? chosen.filter((one) => one !== id) : [...chosen, id],
    );

  async function confirm() {
    if (!selectedShop.length) {
      Toast.show(t('pleaseSelShop'));
      return;
    }
    const { spuRange } = range;
    const shopIds = selectedShop.join();
    try {
      await withLoading(() => store.run({ spuRange, shopIds }, syncToOtherShops));
      trackBatch('syncToShops');
      await SlideModal.hide();
      tellStarted('adjustmentTaskStartTip', store.option.records);
    } catch (error) {
      showError(error);
    }
  }

  return (
    <View style={[styles.sheet, { paddingBottom: bottom + 12 }]}>
      <View style={styles.head}>
        <Text style={styles.title}>{t('batchSyncToShop')}</Text>
        <TouchableOpacity
          style={styles.cancel}
          accessibilityRole="button"
          onPress={() => SlideModal.hide()}
        >
          <Text style={styles.note}>{t('cancel')}</Text>
        </TouchableOpacity>
      </View>
      <ScrollView style={styles.list}>
        {shops
          .filter(({ id }) => String(id) !== String(shopId))
          .map(({ id, name }) => {
            const isChosen = selectedShop.includes(id);
            return (
              <TouchableOpacity
                key={id}
                style={styles.row}
                accessibilityRole="checkbox"
                accessibilityLabel={name}
                aria-checked={isChosen}
                onPress={() => selectShop(id)}
              >
                <Text style={styles.name} numberOfLines={1}>
                  {name}
                </Text>
                <Tick isOn={isChosen} />
              </TouchableOpacity>
            );
          })}
      </ScrollView>
      <Text style={styles.explanation}>{t('syncToShopNote')}</Text>
      <ConfirmButton style={styles.button} text={t('confirm')} onClick={confirm} />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      width: '100%',
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', height: 48, alignItems: 'center', paddingLeft: 16 },
    title: { ...text.heading, flex: 1 },
    cancel: { height: 48, justifyContent: 'center', paddingHorizontal: 16 },
    note: text.note,
    list: { maxHeight: 360 },
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    name: { ...text.value, flex: 1 },
    explanation: { ...text.caption, margin: 16 },
    button: { marginHorizontal: 16 },
  });
}
