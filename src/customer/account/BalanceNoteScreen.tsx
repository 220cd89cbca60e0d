/*
 * Shows the account statement of one customer or supplier for a period, and lets the user open it
 * as a PDF, print it or, for a supplier, pay. One BalanceNoteStore holds the choices: party, shop,
 * period, tab and search text are set there first, and the reload that follows takes no arguments
 * but reads by what the store holds. The list is also read anew when money moves elsewhere. The
 * menu needs a chosen party and the right to see the balance, and paying needs a right of its own.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import { SearchView } from '../../components/filter/SearchView';
import { TabsView } from '../../components/filter/TabsView';
import { useNewDay } from '../../components/filter/useNewDay';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { DayHeader } from '../../components/list/DayHeader';
import { PagedList } from '../../components/list/PagedList';
import { DateItem } from '../../components/picker/DateItem';
import { DatePicker } from '../../components/picker/DatePicker';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { documents } from '../../platform/documents';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import type { CustomerItem } from '../CustomerItem';
import { nameWithNumber } from '../nameWithNumber';
import { PartyPaymentType } from '../PartyPaymentType';
import type { PaidParty } from '../pay/CustomerPayStore';
import { TargetType } from '../TargetType';
import { type BalanceNoteOrderType, BalanceNoteStore } from './BalanceNoteStore';
import { StatementItemCell } from './StatementItemCell';

/**
 * Both may be missing: without targetType the statement is a customer's, and without dwxxData the
 * user picks the party on the screen.
 */
interface Params {
  targetType?: TargetType;
  dwxxData?: PaidParty;
}

/** The statement of a customer or supplier, to read, to print and to hand on. */
export const BalanceNoteScreen = observer(function BalanceNoteScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const { targetType = TargetType.customer, dwxxData } = route.params ?? {};
  const styles = withPropsStyles(useTheme(), getStyles);
  // Made once, from the parameters of the first rendering; later ones don't reach the store. From
  // here on the kind and the party are taken from the store, since the user may choose another
  // party.
  const [store] = useState(() => new BalanceNoteStore(targetType, dwxxData));
  const { party, isSupplier } = store;
  const reload = () => store.reload().catch(showError);

  // Nobody asked for this reload, so a failure stays silent, unlike in reload above. What
  // onMoneyMoved returns becomes the effect's cleanup.
  useEffect(() => onMoneyMoved(() => store.reload().catch(() => undefined)), [store]);

  const chooseParty = () =>
    navigation.navigate('CustomerSelection', {
      type: isSupplier ? 'provider' : 'customer',
      emptyHidden: true,
      itemSelectedHandler(item?: CustomerItem) {
        // The selection may come back with nobody; then the party and the rows stay. Otherwise
        // only id, name and mobile are taken over, not the other figures of the picker's item.
        if (!item) return;
        store.setParty({ id: item.id, name: item.name, mobile: item.mobile });
        reload();
      },
    });

  const note = (what: object) => track(isSupplier ? 'UA_PROVIDER' : 'UA_CUSTOMER', what);

  async function openPaper(orderType: BalanceNoteOrderType, title: string) {
    try {
      // Asking for the address and downloading the file run under one loading sign. The viewer
      // opens only with the downloaded file; a failure in either step is shown and nothing is
      // tracked.
      const uri = await withLoading(async () =>
        documents.download(await store.paperAddress(orderType), 'balanceNote.pdf'),
      );
      navigation.navigate('PDFScreen', { source: { uri }, title });
      note({ step: 'PDF对账单', pdfType: orderType });
    } catch (error) {
      showError(error);
    }
  }

  // Both kinds of print take the parameters of the detailed paper; the subtype alone tells goods
  // from bills.
  const print = (billSubType: BillSubType) =>
    BillPrintSvc.printBill({
      printType: 'bill',
      billType: BillType.STATEMENTS,
      billSubType,
      extParams: store.paperParams('detail'),
    });

  function openMenu() {
    // The party comes before the right, so who has chosen nobody is told that first. The actions
    // below rely on both checks.
    if (!party) return Toast.show(t('currentNotSelCus'));
    if (!store.maySeeBalance) return AppAlert.alert(t('noBalanceRight'));
    const actions = [
      { title: t('statementPdf'), run: (name: string) => openPaper('num', name) },
      { title: t('statementPdfGoods'), run: (name: string) => openPaper('detail', name) },
      {
        title: t('printStatementGoods'),
        run() {
          print(BillSubType.STATEMENTS_DETAILS);
          note({ step: '打印对账单', printType: 'detail' });
        },
      },
      { title: t('printStatementBills'), run: () => print(BillSubType.STATEMENTS_BATCH) },
    ];
    // The sheet answers with an index alone, so the options must keep the order of the actions.
    // The chosen title also becomes the heading of the PDF.
    const options = actions.map(({ title }) => title);
    ActionSheet.showActionSheetWithOptions({ title: t('balanceNote'), options }, (index) => {
      const { title, run } = actions[index];
      run(title);
    });
  }

  function pay() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.provider.payingMoney)) return;
    const type = PartyPaymentType.supplierPay;
    // The button that leads here is drawn only for a supplier who has been chosen, so the party is
    // set. On completion the statement is read again.
    navigation.navigate('CustomerPayScreen', { type, dwxxData: party, completeHandler: reload });
  }

  const { shops, enableCheckMultiShopBill } = stores.commonStore;
  const maySeeShops =
    enableCheckMultiShopBill && PermissionSvc.hasPermission(Features.customer.multiShopCheck);

  function chooseShop() {
    const options = [t('allShops'), ...shops.map(({ name }) => name)];
    ActionSheet.showActionSheetWithOptions({ title: t('shop'), options }, (index) => {
      // All shops stands first, so the options are one ahead of the shops: index 2 gives shops[1],
      // and index 0 gives shops[-1], which is undefined and stands for no single shop.
      store.setShopItem(shops[index - 1]);
      reload();
    });
  }

  // Both ends of the period are set in one go: each picker passes the other end along as it
  // stands, and useNewDay gets the same function.
  const choose = (startDate: string, endDate: string) => {
    store.updateSearchDate(startDate, endDate);
    reload();
  };
  useNewDay({ start: store.startDate, end: store.endDate }, choose);

  // The choices and sums are the list's header and scroll away with the rows, while the pay button
  // stands below the list and stays in view. The tabs for scanned payments are left out for
  // suppliers.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('balanceNote')}
        navigationRightItem={t('more')}
        onRightClickHandler={openMenu}
      />
      <DuoContentSafeAreaView>
        <View style={styles.list}>
          <PagedList
            store={store}
            sections={store.sections}
            ListHeaderComponent={
              <>
                <FormEditorCell
                  title={t(isSupplier ? 'provider' : 'customer')}
                  value={party && nameWithNumber(party)}
                  placeholder={t('pleaseSelect')}
                  onPress={chooseParty}
                  showSeparator
                />
                {maySeeShops ? (
                  <FormEditorCell title={t('shop')} value={store.shopName} onPress={chooseShop} />
                ) : null}
                <View style={styles.period}>
                  <DatePicker
                    value={DateUtl.dateFromStr(store.startDate)}
                    onOk={(day) => choose(DateUtl.dateStr(day), store.endDate)}
                  >
                    <DateItem onPress={() => undefined}>{store.startDate}</DateItem>
                  </DatePicker>
                  <Text style={styles.to}>{t('to')}</Text>
                  <DatePicker
                    value={DateUtl.dateFromStr(store.endDate)}
                    onOk={(day) => choose(store.startDate, DateUtl.dateStr(day))}
                  >
                    <DateItem onPress={() => undefined}>{store.endDate}</DateItem>
                  </DatePicker>
                </View>
                <View style={styles.sums}>
                  {store.sumItems.map(({ title, value }) => (
                    <View key={title} style={styles.sum}>
                      <Text style={styles.sumTitle}>{title}</Text>
                      <Text style={styles.sumValue}>{value}</Text>
                    </View>
                  ))}
                </View>
                {isSupplier ? null : (
                  <TabsView
                    items={[
                      { key: 'all', item: { title: t('all') } },
                      { key: 'scan', item: { title: t('scanPay') } },
                    ]}
                    activeItemIndex={store.isScanPayOnly ? 1 : 0}
                    onTabItemClick={(index) => {
                      // Index 1 is the scan tab by the order of the items above; activeItemIndex
                      // turns the same flag back into an index.
                      store.setScanPayOnly(index === 1);
                      reload();
                    }}
                  />
                )}
                <SearchView
                  hint={t('searchByBillNo')}
                  historyKey="BalanceNoteScreen"
                  onTextChange={(text) => {
                    store.setSearchToken(text);
                    reload();
                  }}
                />
              </>
            }
            renderSectionHeader={({ section }) => <DayHeader day={section.key} />}
            renderItem={({ item }) => <StatementItemCell item={item} party={store.targetType} />}
          />
        </View>
        {isSupplier && party ? <FormFooter text={t('payingMoney')} onClick={pay} /> : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * Each sum takes a third of the width, 3 × 33.3 = 99.9 percent, so three fit in a row and a fourth
 * wraps into the next.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const surface = { backgroundColor: colors.qk_secondaryBackgroundColor };
  return StyleSheet.create({
    list: { flex: 1 },
    period: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      paddingVertical: 10,
    },
    to: text.body,
    sums: { ...surface, flexDirection: 'row', flexWrap: 'wrap', paddingVertical: 8 },
    sum: { width: '33.3%', alignItems: 'center', padding: 6, gap: 4 },
    sumTitle: { ...text.note, textAlign: 'center' },
    sumValue: { ...text.value, textAlign: 'center' },
  });
}
