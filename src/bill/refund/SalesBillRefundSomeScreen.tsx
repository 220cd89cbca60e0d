import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { CheckBoxText } from '../../components/form/CheckBoxText';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { EmptyView } from '../../components/list/EmptyView';
import { fieldScroll } from '../../components/list/fieldScroll';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import { counted, listed } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ReturningBill } from '../copyAs/askWhichPieces';
import type { BillFullLine, BillFullRecord } from '../details/BillFullRecord';
import { bringBackGoods } from './bringBackGoods';
import { SaleRefundGoodsCell } from './SaleRefundGoodsCell';
import { SalesBillRefundSomeStore } from './SalesBillRefundSomeStore';
import { SalesRefundHeader } from './SalesRefundHeader';

export interface RefundSomeParams {
  billItem: BillFullRecord;
  /** They go back on a new bill. Otherwise it is settled here what is given for them. */
  returning?: ReturningBill;
}

/** Done when the next page opens: their hints would lie over it. */
const STEPS_HERE = [
  'createSalesBackBillClickReturnRefund',
  'createSalesBackBillSelGoods',
  'createSalesBackBillAdjustReturnNum',
] as const;

/** The first page of a refund or an exchange: which goods come back. */
export const SalesBillRefundSomeScreen = observer(function SalesBillRefundSomeScreen({
  navigation,
  route,
}: ScreenProps<RefundSomeParams>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new SalesBillRefundSomeStore(route.params.billItem));
  const { isSelectedAll, validDetails, totalNum } = store;
  const { returning } = route.params;

  async function confirm() {
    if (!returning) {
      if (await areGiftsMissing()) store.addGifts();
      return goOn(store.ticked.rows, store.refundNums);
    }
    try {
      navigation.replace(...(await returning.make(store.refundNums)));
    } catch (error) {
      showError(error);
    }
  }

  function areGiftsMissing() {
    const gifts = store.giftsLeft.map(({ line, num }) => `${line.dresName} ${piecesText(num)}`);
    if (!gifts.length) return false;
    return asyncConfirmAlert({
      message: t('giftsWouldStay', { gifts: listed(gifts) }),
      confirmBtnTxt: t('returnGiftsToo'),
      cancelBtnTxt: t('leaveGifts'),
      showCancelBtn: true,
    });
  }

  async function goOn(lines: readonly BillFullLine[], refundNums?: Map<number, number>) {
    try {
      if (!lines.length) return Toast.show(t('chooseGoodsToReturn'));
      await bringBackGoods(lines);
      const { billItem, setBillItem: onReadAnew } = store;
      navigation.navigate('SalesBillRefundInfoScreen', { billItem, refundNums, onReadAnew });
      NewbieTaskManager.shared().report(...STEPS_HERE);
    } catch (error) {
      showError(error);
    }
  }

  return (
    <DuoContentSafeAreaView>
      <SalesRefundHeader title={t('chooseGoodsToReturn')} onClose={() => navigation.goBack()} />
      <FlatList
        renderScrollComponent={fieldScroll}
        style={styles.list}
        contentContainerStyle={styles.content}
        data={validDetails}
        keyExtractor={({ id }) => String(id)}
        ListEmptyComponent={EmptyView}
        ListFooterComponent={
          store.givesLess ? <Text style={styles.hint}>{t('lessForEachPiece')}</Text> : null
        }
        renderItem={({ item, index }) => (
          <SaleRefundGoodsCell
            item={item}
            store={store}
            pieces={returning?.pieces}
            isFirst={!index}
          />
        )}
      />
      <View style={styles.footer}>
        <CheckBoxText text={t('selectAll')} value={isSelectedAll} onValueChange={store.toggleAll} />
        {returning ? null : (
          <NewbieTaskWrapper
            taskStepKey="createSalesBackBillClickReturnRefund"
            isAbove
            style={styles.half}
          >
            <SecondaryButton text={t('refundWholeBill')} onPress={() => goOn(validDetails)} />
          </NewbieTaskWrapper>
        )}
        <ConfirmButton
          title={t(returning?.title ?? 'refundGoods') + counted(totalNum)}
          style={styles.half}
          disabled={!totalNum}
          onPress={confirm}
        />
      </View>
    </DuoContentSafeAreaView>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    list: { flex: 1 },
    content: { paddingBottom: 20 },
    hint: { ...text.note, paddingHorizontal: 20, paddingVertical: 8 },
    footer: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    half: { flexGrow: 1, flexShrink: 1, flexBasis: 100 },
  });
}
