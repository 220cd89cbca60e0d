import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { PagedList } from '../../components/list/PagedList';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { amountText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useWhenBack } from '../../navigation/useWhenBack';
import { ChainGoodsSyncDetailsStore } from './ChainGoodsSyncDetailsStore';
import type { SyncedGoods } from './DistributionSvc';
import { priceKeyOf, salePriceTypes } from './salePriceTypes';

/** The goods that a stock-in has added to the shop's own; a tap corrects them. */
export const ChainGoodsSyncDetailsScreen = observer(function ChainGoodsSyncDetailsScreen({
  navigation,
  route,
}: ScreenProps<{ purBillId: number }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ChainGoodsSyncDetailsStore(route.params.purBillId));
  const types = salePriceTypes();

  // Back from the editor, its prices are the new ones.
  useWhenBack(() => store.reloadShown().catch(() => undefined));

  function edit({ id: goodsId }: SyncedGoods) {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.query)) return;
    navigation.navigate('GoodsEditScreen', { type: 'edit', goodsId });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('newGoodsPrices')} />
      <DuoContentSafeAreaView>
        <View style={[styles.row, styles.head]}>
          <Text style={[styles.note, styles.words]}>{t('goods')}</Text>
          {types.map(({ codeValue, codeName }) => (
            <Text key={codeValue} style={[styles.note, styles.price]} numberOfLines={1}>
              {codeName}
            </Text>
          ))}
        </View>
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <TouchableOpacity
              style={styles.row}
              accessibilityRole="button"
              onPress={() => edit(item)}
            >
              <KZImageView
                name={item.name}
                style={styles.picture}
                source={getUrlFromAllByHeight.getCoverFormDocVxCaption(item.vxDocCaptions?.docId)}
              />
              <View style={styles.words}>
                <Text style={styles.name} numberOfLines={2}>
                  {item.name}
                </Text>
                <Text style={styles.note}>{item.code}</Text>
              </View>
              {types.map((type) => {
                const price = Number(item[priceKeyOf(type)]) || 0;
                return (
                  <Text
                    key={type.codeValue}
                    style={[styles.value, styles.price, !price && styles.missing]}
                  >
                    {amountText(price)}
                  </Text>
                );
              })}
            </TouchableOpacity>
          )}
        />
        <FormFooter text={t('done')} onClick={() => navigation.goBack()} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 64,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingVertical: 8,
      paddingHorizontal: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { minHeight: 40, marginBottom: 1 },
    picture: { width: 44, height: 44 },
    words: { flex: 1, gap: 4 },
    name: text.name,
    note: text.note,
    value: text.body,
    price: { width: 60, textAlign: 'right' },
    missing: { color: colors.qk_redColor },
  });
}
