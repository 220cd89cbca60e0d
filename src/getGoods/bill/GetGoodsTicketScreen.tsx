import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { useReading } from '../../components/list/useReading';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ElectronDetailStore, type ReceiptParams } from '../../purchase/ticket/ElectronDetailStore';
import { receiptTitle } from '../../purchase/ticket/receiptTitle';
import { BillBasicInfoView } from './BillBasicInfoView';
import { BillSumInfoView } from './BillSumInfoView';
import { TicketSkuCell } from './TicketSkuCell';

/** A supplier's bill for who keeps no stock: there is nothing to do with it but to read it. */
export const GetGoodsTicketScreen = observer(function GetGoodsTicketScreen({
  navigation,
  route,
}: ScreenProps<ReceiptParams>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ElectronDetailStore(route.params));
  const { emptiness } = useReading(() => store.electronDetails());
  useEffect(() => () => store.close(), [store]);
  const { receipt, main, goodsList } = store;
  // Not every server tells earlier debts apart from the goods.
  const { opName: ownerName, goodsMoney: totalMoney = main.totalMoney } = main;
  const data = receipt && { main: { ...main, ownerName, totalMoney } };
  const linesOf = (styleId: string) =>
    (receipt?.details ?? []).filter(({ tenantSpuId }) => String(tenantSpuId) === styleId);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(receiptTitle(route.params.type))}
        navigationRightItem={
          <Touchable
            hitSlop={10}
            accessibilityRole="button"
            accessibilityLabel={t('oneKeyDownloadImage')}
            onPress={() =>
              navigation.navigate('OneKeyDownloadDetailTicketDetailScreen', {
                billId: route.params.billId,
              })
            }
          >
            <IconFont name="xiangce" size={20} color={colors.qk_primaryInfoColor} />
          </Touchable>
        }
      />
      <DuoContentSafeAreaView>
        {receipt ? (
          <ScrollView contentContainerStyle={styles.cards}>
            <BillBasicInfoView data={data} />
            {goodsList.map(({ id, name, code, imgUrl, urls }) => (
              <View key={id}>
                <View style={styles.goods}>
                  <KZImageView name={name} source={imgUrl} urls={urls} style={styles.picture} />
                  <View style={styles.text}>
                    <Text style={styles.name}>{name}</Text>
                    <Text style={styles.code}>{code}</Text>
                  </View>
                </View>
                {linesOf(id).map(({ vxCaption, num, realPrice, ...line }, index, all) => (
                  <TicketSkuCell
                    key={line.id}
                    item={{
                      color: vxCaption?.colorId,
                      size: vxCaption?.sizeId,
                      num,
                      realPrice,
                    }}
                    isBottom={index === all.length - 1}
                  />
                ))}
              </View>
            ))}
            <BillSumInfoView data={data} />
          </ScrollView>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cards: { gap: 10, padding: 12 },
    goods: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 12,
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 48, height: 48 },
    text: { flex: 1, gap: 4 },
    name: text.value,
    code: text.note,
  });
}
