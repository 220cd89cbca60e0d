/*
 * Draws what stands above the goods and decides from the store, the user's rights and the session
 * which switches and buttons appear. The switches write through store methods, and turning on
 * supplier matching takes the second switch away. Scanning and adding are passed to the session,
 * so this component holds no goods itself.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { GoodsButtons } from '../bill/editorPage/GoodsButtons';
import { useFirstGoods } from '../bill/editorPage/useFirstGoods';
import { FormSwitchCell } from '../components/form/FormSwitchCell';
import { NewbieTaskManager } from '../components/guide/newbie/NewbieTaskManager';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { t } from '../core/texts/i18n';
import { OpenOrders } from './OpenOrders';
import type { PurchaseEditorSession } from './PurchaseEditorSession';
import { SupplierCell } from './SupplierCell';
import { scanPurchase } from './scanPurchase';

interface Props {
  editor: PurchaseEditorSession;
}

/** What comes next is shown while the goods are being chosen. */
const GOODS_STEPS = ['createPurBackBill', 'createPurBackBillSelGoods'] as const;

/** Above the goods: who brings them, and the ways to put them on the bill. */
export const PurchaseListHeader = observer(function PurchaseListHeader({ editor }: Props) {
  const { store } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  // A hook, so it has to run on each render before any condition. It gets the same steps that the
  // add button reports below.
  useFirstGoods(store, ...GOODS_STEPS);
  // An order, an isWr bill or one of type 'edit' gets no matching switch. This hides just the
  // control: where the store matches already, the switch for providers on lines stays hidden too,
  // since it tests matchesSuppliers itself.
  const canMatch = !store.isOrder && !store.isWr && store.type !== 'edit';

  return (
    <View style={styles.header}>
      <SupplierCell editor={editor} />
      <OpenOrders store={store} />
      {canMatch ? (
        <FormSwitchCell
          title={t('autoMatchProvider')}
          value={store.matchesSuppliers}
          onValueChange={(isOn) => store.matchSuppliers(isOn)}
        />
      ) : null}
      {PermissionSvc.hasGeneralPermission(Generals.provider) && !store.matchesSuppliers ? (
        <FormSwitchCell
          title={t('showProviderOnLines')}
          value={store.showProvider}
          onValueChange={(isShown) => store.setShowProvider(isShown)}
        />
      ) : null}
      {editor.isReadOnly ? null : (
        <GoodsButtons
          onScan={() => scanPurchase(editor)}
          onAdd={() => {
            // The steps are reported before the picker opens, while this page is still the one in
            // front.
            NewbieTaskManager.shared().report(...GOODS_STEPS);
            editor.openGoodsPicker();
          }}
          taskStepKey="createPurBackBillSelGoods"
        />
      )}
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    header: { backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
