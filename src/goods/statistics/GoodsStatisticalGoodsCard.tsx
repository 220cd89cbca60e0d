import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BillSubType } from '../../bill/BillSubType';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { Touchable } from '../../components/form/Touchable';
import { KZImageView } from '../../components/picture/KZImageView';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { StatisticalGoodsStore } from './StatisticalGoodsStore';

interface Props {
  goodsId: number | string;
  navigation: ScreenProps['navigation'];
  /** The goods may only be looked at. */
  disabledEdit?: boolean;
}

const { purchase, purchaseOrder } = Features;

/** The goods above its figures, with the way to its corrections and to the next order. */
export const GoodsStatisticalGoodsCard = observer(function GoodsStatisticalGoodsCard(props: Props) {
  const { goodsId, navigation, disabledEdit } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new StatisticalGoodsStore(goodsId));
  const { card } = store;

  useEffect(() => {
    loadInBackground(() => store.load());
  }, [store]);

  const orders = [
    { title: t('purchaseTitle'), right: purchase.add, billSubType: undefined },
    {
      title: t('purchaseOrderTitle'),
      right: purchaseOrder.add,
      billSubType: BillSubType.PURCHASE_ORDER,
    },
  ].filter(({ right }) => PermissionSvc.hasPermission(right));

  const replenish = () =>
    ActionSheet.showActionSheetWithOptions(
      { options: orders.map(({ title }) => title) },
      (index) => {
        if (index < 0) return;
        const { billSubType } = orders[index];
        navigation.navigate('PurchaseBillEditor', { billSubType, pickGoodsId: Number(goodsId) });
      },
    );

  return (
    <View style={styles.card}>
      <KZImageView
        name={card?.name}
        style={styles.picture}
        source={card?.picture}
        urls={card?.pictures}
      />
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text style={styles.name} numberOfLines={2}>
            {card?.name}
          </Text>
          <Touchable
            role="link"
            hitSlop={10}
            onPress={() => navigation.push('GoodsStockModifyScreen', { existTenantSpuId: goodsId })}
          >
            <Text style={styles.link}>{t('adjustRecord')}</Text>
          </Touchable>
        </View>
        <Text style={styles.note}>{card?.code}</Text>
        <View style={styles.line}>
          <View style={styles.texts}>
            <Text style={styles.note}>{card?.price}</Text>
            <Text style={styles.note}>{DateUtl.dateText(card?.marketDate)}</Text>
          </View>
          {orders.length && !disabledEdit ? (
            <SecondaryButton isSmall text={t('replenish')} onPress={replenish} />
          ) : null}
        </View>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      gap: 12,
      padding: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 90, height: 90, borderRadius: 6 },
    texts: { flex: 1, gap: 4 },
    line: { flexDirection: 'row', alignItems: 'flex-end', justifyContent: 'space-between', gap: 8 },
    name: { ...text.name, flex: 1 },
    note: text.note,
    link: { ...text.note, color: colors.qk_primaryColor },
  });
}
