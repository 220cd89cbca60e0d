/*
 * Lists the parts of an old paper ledger, such as money, stock, customers, suppliers and open
 * orders, and leads from each to the page where it is entered. The table PARTS holds the texts,
 * the needed right and the way there; the screen filters it by the user's rights and draws a cell
 * and a note for what remains. A press passes the screen's own navigation to the part's open
 * function.
 */
import { StyleSheet, Text, View } from 'react-native';
import { FormScroll } from '../../components/form/FormScroll';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { useLearnedByLooking } from '../../components/guide/newbie/useLearnedByLooking';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { partyPage } from '../../customer/partyPage';
import { TargetType } from '../../customer/TargetType';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { addGoods, ifChainAllows } from '../search/functions/addGoods';
import type { Navigation } from '../search/functions/FunctionItem';

/**
 * Groups of rights, whose entries such as add and edit are what PARTS names in its right column.
 */
const { accounts, customer, provider, goods, sale } = Features;

/**
 * Called in two steps: the kind is fixed when the table is built, and the navigation comes with
 * the press. partyPage is asked only at the press, so its answer is that of the moment.
 */
const openParties = (kind: TargetType) => (navigation: Navigation) =>
  navigation.navigate(partyPage(), { kind });

/** What a paper ledger has on its last page, and where each part is entered. */
const PARTS: {
  /**
   * Also the React key of the row, so no two parts may share one. A note may repeat, as it does
   * for customers and suppliers.
   */
  title: TextKey;
  note: TextKey;
  /**
   * Without this right the part isn't listed at all, rather than shown and refused.
   */
  right: string;
  /**
   * The table is built when the module loads, before there is a page, so the navigation has to be
   * handed in.
   */
  open: (navigation: Navigation) => unknown;
}[] = [
  {
    title: 'ledgerMoney',
    note: 'ledgerMoneyNote',
    right: accounts.edit,
    open: ({ navigate }) => navigate('MyAccountScreen'),
  },
  {
    title: 'ledgerStock',
    note: 'ledgerStockNote',
    right: goods.add,
    open: ifChainAllows(addGoods),
  },
  {
    title: 'ledgerCustomers',
    note: 'ledgerPartiesNote',
    right: customer.add,
    open: openParties(TargetType.customer),
  },
  {
    title: 'ledgerSuppliers',
    note: 'ledgerPartiesNote',
    right: provider.add,
    open: openParties(TargetType.supplier),
  },
  {
    title: 'ledgerOrders',
    note: 'ledgerOrdersNote',
    right: sale.add,
    // The parameter is what sets an order apart here: the page is the sale editor, and the right
    // asked for is that of adding a sale.
    open: ({ navigate }) => navigate('SaleBillEditor', { isOrder: true }),
  },
];

/** Where a shop that has kept its books on paper enters what it has and what is owed. */
export function OldLedgerScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Stands outside the filtered list, so the hook runs in each render, even for a user whose
  // rights leave no part to show.
  useLearnedByLooking('enterLedger');
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('ledgerTitle')} />
      <DuoContentSafeAreaView>
        <FormScroll>
          {PARTS.filter(({ right }) => PermissionSvc.hasPermission(right)).map(
            ({ title, note, open }) => (
              <View key={title} style={styles.part}>
                <ListViewTextArrowCell title={t(title)} tapHandler={() => open(navigation)} />
                <Text style={styles.note}>{t(note)}</Text>
              </View>
            ),
          )}
        </FormScroll>
      </DuoContentSafeAreaView>
    </Page>
  );
}

const getStyles = (theme: Theme) =>
  StyleSheet.create({
    part: { marginTop: 10 },
    note: { ...texts(theme).note, paddingHorizontal: 16, paddingVertical: 8 },
  });
