import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { IconFont } from '../../components/icons/IconFont';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { jumpToConsumer, jumpToSupplier } from '../../customer/jumpHelper';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type MoneyOrder, OrderDetailStore } from './OrderDetailStore';
import { refundOrder } from './refundOrder';

interface Params {
  dataItem: MoneyOrder;
  /** The list that this was opened from reads itself again. */
  updateListHandler?: () => void;
}

/** A payment between the shop and somebody, which can be given back. */
export const OrderDetailScreen = observer(function OrderDetailScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { dataItem, updateListHandler } = route.params;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [store] = useState(() => new OrderDetailStore(dataItem.main.finIoId, dataItem));
  const { main } = dataItem;

  const openParty = () =>
    store.kind === 'pay' ? jumpToSupplier(main.compId) : jumpToConsumer(main.compId);

  const returnMoney = () =>
    refundOrder(store, () => {
      updateListHandler?.();
      // Who has gone on meanwhile isn't called back.
      if (!navigation.isFocused()) return;
      Toast.success(t('refundSuccess'));
      navigation.goBack();
    });

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('orderDetail')} />
      <DuoContentSafeAreaView>
        <ScrollView>
          {store.isCancelled && <Text style={styles.cancelled}>{t('billCancelled')}</Text>}
          {store.rows.map((rows) => (
            <View key={rows[0]?.title} style={styles.group}>
              {rows.map(({ title, value, isParty }) => (
                <FormEditorCell
                  key={title}
                  title={title}
                  value={value}
                  readOnly={!isParty}
                  onPress={isParty ? openParty : undefined}
                  showSeparator
                />
              ))}
            </View>
          ))}
        </ScrollView>
        {store.canRefund ? (
          <View style={[styles.bar, { paddingBottom: bottom }]}>
            <DebouncedTouchable
              style={styles.action}
              accessibilityRole="button"
              onPress={returnMoney}
            >
              <IconFont name="danju-bianji" size={18} color={colors.qk_primaryInfoColor} />
              <Text style={styles.actionText}>{t('refundPayment')}</Text>
            </DebouncedTouchable>
          </View>
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    group: { marginTop: 10 },
    cancelled: { ...text.name, marginTop: 12, textAlign: 'center', color: colors.qk_redColor },
    bar: {
      flexDirection: 'row',
      justifyContent: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    action: { minWidth: 76, height: 54, alignItems: 'center', justifyContent: 'center', gap: 4 },
    actionText: text.caption,
  });
}
