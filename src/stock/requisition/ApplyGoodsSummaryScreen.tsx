import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, type TextStyle, View } from 'react-native';
import { TotalBottomView } from '../../bill/footer/TotalBottomView';
import { endEditing } from '../../components/form/endEditing';
import { FormScroll } from '../../components/form/FormScroll';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ApplyGoodsSummaryStore, type SummarySection } from './ApplyGoodsSummaryStore';
import { AskedStyle } from './AskedStyle';
import { ApplySuccessType } from './applySuccess';
import type { RequisitionSum } from './Requisition';
import { SKUNumEditBar } from './SKUNumEditBar';

/** Answers several requisitions at once: each shop that asked gets a transfer. */
export const ApplyGoodsSummaryScreen = observer(function ApplyGoodsSummaryScreen({
  navigation,
  route,
}: ScreenProps<{ data: RequisitionSum }>) {
  const [store] = useState(() => new ApplyGoodsSummaryStore(route.params.data));
  const [isDone, setDone] = useState(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => !isDone && store.totalNum > 0,
  });

  async function commit() {
    endEditing();
    try {
      const data = await withLoading(() => store.commit());
      setDone(true);
      navigation.navigate('ApplyBillSuccessScreen', { type: ApplySuccessType.SumToMove, data });
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('answerTogether')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          {store.sections.map((section) => (
            <StyleBlock key={section.spuId} store={store} section={section} />
          ))}
        </FormScroll>
        <TotalBottomView
          buttonTitle={t('transposition')}
          totalNum={store.totalNum}
          onPress={commit}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface BlockProps {
  store: ApplyGoodsSummaryStore;
  section: SummarySection;
}

const StyleBlock = observer(function StyleBlock({ store, section }: BlockProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { spec1, spec2 } = stores.commonStore;
  const { spuId, line, applyNum, skus } = section;
  const name = String(line.dresName ?? line.name ?? '');
  const controls = (key?: string) => ({
    onValueChange: (step: number) => store.onSummaryValueChange(step, key, spuId),
    onValueChangeTo: (value: number) => store.onSummaryValueChangeTo(value, key, spuId),
    onLongValueChange: (value: number) => store.onSummaryLongValueChange(value, key, spuId),
  });
  return (
    <View style={styles.section}>
      <AskedStyle line={line} note={`${t('quantityDemanded')} ${applyNum}`} />
      <View style={[styles.row, styles.head]}>
        <Text style={styles.headCell}>{`${spec1.name}/${spec2.name}`}</Text>
        <Text style={styles.headCell}>{t('quantityDemanded')}</Text>
        <SKUNumEditBar title={name} {...controls()} />
      </View>
      {skus.map(({ key, title, currentShopInv, showGuide, shops }) => (
        <View key={key}>
          <View style={styles.sku}>
            <Text style={styles.skuTitle}>{title}</Text>
            <Text style={styles.note}>{`${t('ownStock')} ${currentShopInv}`}</Text>
          </View>
          {shops.map((shop, index) => (
            <View key={shop.key} style={styles.row}>
              <View style={styles.shop}>
                <Text style={styles.shopName}>{shop.shopName}</Text>
                <Text style={styles.note}>{`${t('inventory')} ${shop.stock}`}</Text>
              </View>
              <Text style={styles.cell}>{shop.asked}</Text>
              <FirstTimeHint
                storageKey="answerTogetherGuide"
                text={t('fillAskedHint')}
                isReady={showGuide && !index}
              >
                <SKUNumEditBar
                  title={`${name} ${title} ${shop.shopName}`}
                  value={shop.deliver}
                  isMore={shop.isMore}
                  {...controls(shop.key)}
                />
              </FirstTimeHint>
            </View>
          ))}
        </View>
      ))}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const cell: TextStyle = { flex: 1, textAlign: 'center' };
  return StyleSheet.create({
    section: { marginTop: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: { minHeight: 52, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 12 },
    head: { minHeight: 44, backgroundColor: colors.qk_primaryBackgroundColor },
    headCell: { ...text.caption, ...cell },
    cell: { ...text.body, ...cell, color: colors.qk_primaryInfoColor },
    sku: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      paddingTop: 10,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    skuTitle: { ...text.value, fontWeight: '500' },
    note: text.note,
    shop: { flex: 1, gap: 2, paddingLeft: 4 },
    shopName: { ...text.body, color: colors.qk_primaryInfoColor },
  });
}
