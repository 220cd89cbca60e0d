/*
 * Shows the chosen supplier with his balance, or a hint in his place, and opens a picker when the
 * cell isn't fixed. The picker reports back through a handler that calls store.setSupplier, and as
 * the cell observes the store, it redraws from there. Rights act separately on the name, the
 * balance and the choosing, so one may be hidden while another is allowed.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import type { BillCustomer } from '../bill/editor/BillCustomer';
import { IconFont } from '../components/icons/IconFont';
import { asyncConfirmAlert } from '../components/popup/asyncConfirmAlert';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { HIDDEN } from '../core/texts/hidden';
import { t } from '../core/texts/i18n';
import { balanceFigure } from '../customer/balanceFigure';
import { TargetType } from '../customer/TargetType';
import { navigationRef } from '../navigation/navigationRef';
import type { PurchaseEditorSession } from './PurchaseEditorSession';

function openPicker({ store, navigation }: PurchaseEditorSession) {
  if (store.isWr) {
    navigation.navigate('WrSelectProviderScreen', {
      async selectProviderHandler(supplier: BillCustomer) {
        const question = { message: t('clearGoodsWhenSwitch'), showCancelBtn: true };
        // The question comes up just when clearsGoods says that this supplier would cost the bill
        // its goods. Declining returns before anything is set or closed, so the bill keeps its
        // supplier and the selection screen stays open.
        if (store.clearsGoods(supplier) && !(await asyncConfirmAlert(question))) return;
        store.setSupplier(supplier);
        // On a wide screen the editor itself would close.
        navigationRef.pop();
      },
    });
    return;
  }
  navigation.navigate('CustomerSelection', {
    type: 'provider',
    // A missing choice clears the supplier, stored as null. Otherwise the store gets a shallow
    // copy instead of the object that the picker passed.
    itemSelectedHandler: (supplier?: BillCustomer) =>
      store.setSupplier(supplier ? { ...supplier } : null),
  });
}

/** Who brings the goods, and what the shop owes him. */
export const SupplierCell = observer(function SupplierCell(props: {
  editor: PurchaseEditorSession;
}) {
  const { editor } = props;
  const { customer, matchesSuppliers, keepsSupplier } = editor.store;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const mayName = PermissionSvc.hasGeneralPermission(Generals.provider);
  // On an isWr bill somebody without the provider right may still choose; the name then shows as
  // HIDDEN.
  const mayChoose = mayName || editor.store.isWr;
  // Any one of these locks the cell. The same flag disables the tap and removes the arrow, so the
  // two can't disagree.
  const isFixed = matchesSuppliers || keepsSupplier || editor.isReadOnly || !mayChoose;
  const choice = mayChoose ? 'chooseProvider' : 'noProvider';
  // Matching wins over the right to choose: with matchesSuppliers on, the hint is 'matchedByGoods'
  // even for somebody who may not choose.
  const empty = t(matchesSuppliers ? 'matchedByGoods' : choice);
  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole="button"
      disabled={isFixed}
      onPress={() => openPicker(editor)}
    >
      <IconFont
        name="ic_user"
        size={20}
        color={customer ? colors.qk_primaryColor : colors.qk_tertiaryInfoColor}
      />
      {customer ? (
        <View style={styles.supplier}>
          <Text style={styles.name} numberOfLines={1}>
            {mayName ? customer.name : HIDDEN}
          </Text>
          <Balance supplier={customer} />
        </View>
      ) : (
        <Text style={styles.placeholder}>{empty}</Text>
      )}
      {isFixed ? null : (
        <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
      )}
    </TouchableOpacity>
  );
});

const Balance = observer(function Balance({ supplier }: { supplier: BillCustomer }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const balance = Number(supplier.balance);
  // Number(undefined) is NaN, and so is text like 'abc'; either way no balance is drawn instead of
  // a wrong figure. A balance of 0 is known and is shown.
  const isKnown = supplier.balance !== undefined && Number.isFinite(balance);
  if (!isKnown || !PermissionSvc.hasGeneralPermission(Generals.providerBalance)) return null;
  const { title, value } = balanceFigure(balance, TargetType.supplier);
  // At -50 the debt style comes last in the array and its red replaces the green; at 0 or 20 the
  // entry is false, which React Native skips.
  return <Text style={[styles.balance, balance < 0 && styles.debt]}>{`${t(title)} ${value}`}</Text>;
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 60,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      paddingVertical: 8,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    supplier: { flex: 1, gap: 4 },
    name: text.heading,
    placeholder: { ...text.name, flex: 1, color: colors.qk_tertiaryInfoColor },
    balance: { ...text.note, color: colors.qk_greenColor },
    debt: { color: colors.qk_redColor },
  });
}
