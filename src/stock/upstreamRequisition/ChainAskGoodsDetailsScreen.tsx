import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { BillDetailFooter } from '../../bill/details/BillDetailFooter';
import { VoidedNote } from '../../bill/details/VoidedNote';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useSavedShopBill } from '../shopBills/useSavedShopBill';
import { askState } from './askState';
import { ChainAskGoodsDetailsCell } from './ChainAskGoodsDetailsCell';
import { ChainAskGoodsDetailsStore } from './ChainAskGoodsDetailsStore';

const CHANGES = [EventTypes.APPLY_GOODS_BILL_SUCCESS];

/** One request to the head office or the wholesaler, and what came of it. */
export const ChainAskGoodsDetailsScreen = observer(function ChainAskGoodsDetailsScreen({
  navigation,
  route,
}: ScreenProps<{ id: number | string }>) {
  const [store] = useState(() => new ChainAskGoodsDetailsStore(route.params.id));
  const unread = useSavedShopBill(store, CHANGES);
  const { bill, editable, revocable, seen } = store;

  async function cancel() {
    if (!(await asyncConfirmAlert({ message: t('isSureCancelBill'), showCancelBtn: true }))) return;
    try {
      await withLoading(() => store.cancel(seen));
      Toast.success(t('invalidated'));
    } catch (error) {
      showError(error);
    }
  }

  const edit = () =>
    navigation.navigate('ChainAskGoodsScreen', { isWr: bill?.type === 'link', data: bill });

  const options = [
    ...(editable ? [{ type: edit, title: t('edit'), iconConfig: IconConfigs.billEditRed }] : []),
    ...(revocable
      ? [{ type: cancel, title: t('cancellation'), iconConfig: IconConfigs.billInvalidRed }]
      : []),
  ];

  const facts: [TextKey, unknown][] = bill
    ? [
        ['billNo', bill.billNo],
        // Not everybody may know who supplies the shop.
        ...(bill.vxCaption?.suppId
          ? [['upstream', bill.vxCaption.suppId] as [TextKey, unknown]]
          : []),
        ['date', DateUtl.dateText(bill.askDate)],
        ['operator', bill.vxCaption?.ownerId],
        ['askState', askState(bill).text],
        ...(bill.distBillNo ? [['askDelivery', bill.distBillNo] as [TextKey, unknown]] : []),
        ...(bill.rem ? [['remark', bill.rem] as [TextKey, unknown]] : []),
      ]
    : [];

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('requisitionDetails')} />
      <DuoContentSafeAreaView>
        {bill ? (
          <>
            {bill.flag === 1 ? null : <VoidedNote />}
            <ScrollView contentContainerStyle={styles.content}>
              <View style={styles.facts}>
                {facts.map(([title, value]) => (
                  <FormEditorCell
                    key={title}
                    title={t(title)}
                    value={String(value ?? '')}
                    readOnly
                    showSeparator
                  />
                ))}
              </View>
              {store.goods.map((goods) => (
                <ChainAskGoodsDetailsCell
                  key={goods.key}
                  goods={goods}
                  isAnswered={store.isAnswered}
                />
              ))}
            </ScrollView>
            <BillDetailFooter
              totalNum={store.totalNum ?? 0}
              totalMoney=""
              options={options}
              onSelect={(act) => act()}
            />
          </>
        ) : (
          <Page>{unread}</Page>
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  content: { paddingBottom: 20 },
  facts: { marginTop: 10 },
});
