import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { SaleBillCopyAs } from '../../bill/copyAs/SaleBillCopyAs';
import { BillDetailFooter } from '../../bill/details/BillDetailFooter';
import { BillDetailNavRightItem } from '../../bill/details/BillDetailNavRightItem';
import type { BillFullLine } from '../../bill/details/BillFullRecord';
import { SavedGoodsRow } from '../../bill/details/cells/SavedGoodsRow';
import { type CorrectionParams, useCorrection } from '../../bill/details/useCorrection';
import { VoidedNote } from '../../bill/details/VoidedNote';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { jumpToSupplier } from '../../customer/jumpHelper';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { useShopUpdates } from '../../message/useShopUpdates';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { usePrintKey } from '../../print/usePrintKey';
import type { CommonCell } from './commonCellItems';
import { FooterOptionType, type GoodsEntry, PurchaseDetailsStore } from './PurchaseDetailsStore';
import { purchaseActions } from './purchaseActions';

/** One saved purchase, with everything that can still be done with it. */
export const PurchaseDetailsScreen = observer(function PurchaseDetailsScreen({
  navigation,
  route,
}: ScreenProps<{ billId: number } & CorrectionParams>) {
  const [store] = useState(() => new PurchaseDetailsStore(Number(route.params.billId)));
  const actions = purchaseActions(store, navigation);

  const { renew, unread } = useReading(() => store.loadBillDetails());

  useEffect(() => {
    // Edited or cancelled elsewhere, or paid.
    return onMoneyMoved(renew);
  }, [renew]);
  useShopUpdates(renew);

  async function run(action?: () => unknown) {
    try {
      await action?.();
    } catch (error) {
      showError(error);
    }
  }

  usePrintKey(() => store.bill && run(actions.footer[FooterOptionType.print]));
  useCorrection({ navigation, route }, Boolean(store.bill), () =>
    run(actions.footer[FooterOptionType.edit]),
  );

  const { bill, navOptions, copyAsOptions } = store;
  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(store.isReturn ? 'purchaseReturnDetails' : 'purchaseDetails')}
        statusBarStyle="dark-content"
        navigationRightItem={
          <View style={styles.menus}>
            <SaleBillCopyAs
              options={copyAsOptions}
              onSelect={(option) => run(() => actions.copyAs(option))}
            />
            <BillDetailNavRightItem
              options={navOptions}
              onSelect={(type) => run(actions.menu[type])}
            />
          </View>
        }
      />
      {bill ? (
        <>
          {store.isInvalidBill ? <VoidedNote /> : null}
          <FlatList
            style={styles.list}
            data={store.dataSource}
            keyExtractor={(_entry, index) => String(index)}
            initialNumToRender={20}
            renderItem={({ item }) => <Entry store={store} entry={item} />}
          />
          <BillDetailFooter
            {...store.footerSumItem}
            sums={store.footerSumDetailsItems}
            options={store.footerOptions}
            onSelect={(type) => run(actions.footer[type])}
          />
        </>
      ) : (
        <View style={styles.list}>{unread}</View>
      )}
    </DuoContentSafeAreaView>
  );
});

interface EntryProps {
  store: PurchaseDetailsStore;
  entry: CommonCell | GoodsEntry;
}

const priceOf = ({ realPrice, num }: BillFullLine) =>
  seesCosts() ? `${moneyText(realPrice)} × ${num}` : undefined;

const Entry = observer(function Entry({ store, entry }: EntryProps) {
  if ('template' in entry) {
    const { template, num, totalMoney } = entry;
    return (
      <SavedGoodsRow
        line={template}
        figure={seesCosts() ? moneyText(totalMoney) : `× ${num}`}
        note={seesCosts() ? `× ${num}` : undefined}
        isStyle
        isOpen={store.openStyles.has(template.tenantSpuId)}
        onPress={() => store.toggleStyle(template.tenantSpuId)}
      />
    );
  }
  if ('details' in entry) {
    const { details, type } = entry;
    const isNested = type === 'details';
    if (isNested && !store.openStyles.has(details.tenantSpuId)) return null;
    return (
      <SavedGoodsRow
        line={details}
        figure={seesCosts() ? moneyText(details.money) : `× ${details.num}`}
        note={priceOf(details)}
        isNested={isNested}
      />
    );
  }
  if (entry.type === 'separator') return <View style={styles.gap} />;
  if (entry.type === 'common') {
    const { title, text } = store.textOf(entry);
    const { compId = 0 } = store.bill?.main ?? {};
    const isOfSupplier = ['compId', 'supplierBalance'].includes(entry.key ?? '');
    const mayOpen = compId > 0 && PermissionSvc.hasPermission(Features.provider.query);
    return (
      <FormEditorCell
        title={title && t(title)}
        value={text}
        readOnly
        showSeparator
        onPress={isOfSupplier && mayOpen ? () => jumpToSupplier(compId, true) : undefined}
      />
    );
  }
});

const styles = StyleSheet.create({
  menus: { flexDirection: 'row', gap: 12 },
  list: { flex: 1, paddingTop: 10 },
  gap: { height: 10 },
});
