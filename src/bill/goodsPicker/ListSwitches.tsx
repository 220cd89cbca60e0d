import { observer } from 'mobx-react-lite';
import { ActivityIndicator, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { LabelledSwitch } from '../../components/form/LabelledSwitch';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { billKind } from '../billKinds';
import type { GoodsAddStore } from './GoodsAddStore';

interface Props {
  store: GoodsAddStore;
  onChange: () => void;
}

/** Switches that only some bills have. */
export const ListSwitches = observer(function ListSwitches({ store, onChange }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { editStore, filterSpuItems, showNotPlan, onlyShowCurrSuppGoods } = store;
  return (
    <>
      {filterSpuItems ? (
        <View style={styles.switchRow}>
          <LabelledSwitch
            value={showNotPlan}
            onValueChange={(isOn) => {
              store.setShowNotPlan(isOn);
              onChange();
            }}
          >
            <Text style={styles.switchText}>{t('onlyUncheckedGoods')}</Text>
          </LabelledSwitch>
        </View>
      ) : null}
      {billKind(editStore.billType).party === 'provider' && editStore.customer ? (
        <View style={[styles.switchRow, styles.supplierRow]}>
          <LabelledSwitch
            value={onlyShowCurrSuppGoods}
            onValueChange={(isOn) => {
              store.setOnlyShowCurrSuppGoods(isOn).catch(showError);
              onChange();
            }}
          >
            <Text style={styles.switchText}>{t('onlyCurrentSupplier')}</Text>
          </LabelledSwitch>
        </View>
      ) : null}
      {store.supportsInStockFilter ? (
        <View style={styles.switchRow}>
          <LabelledSwitch
            value={store.inStockFilterActive}
            onValueChange={(isOn) => {
              store.setInStockFilter(isOn);
              onChange();
            }}
          >
            <Text style={styles.switchText}>{t('onlyGoodsInStock')}</Text>
          </LabelledSwitch>
          <StockSearchStatus store={store} />
        </View>
      ) : null}
    </>
  );
});

/** Beside the switch, so that the goods below don't move while somebody picks them. */
const StockSearchStatus = observer(function StockSearchStatus({ store }: Pick<Props, 'store'>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  if (store.stockSearchLoading) return <ActivityIndicator color={colors.qk_tertiaryInfoColor} />;
  if (!store.stockSearchPaused) return null;
  return (
    <TouchableOpacity
      testID="transfer-stock-continue"
      accessibilityRole="button"
      style={styles.status}
      onPress={() => store.continueStockSearch().catch(showError)}
    >
      <Text style={styles.statusText} numberOfLines={2}>
        {store.stockSearchError || t('transferContinueStockSearch')}
      </Text>
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    switchRow: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    supplierRow: { justifyContent: 'flex-end' },
    switchText: { ...text.note, color: colors.qk_secondaryInfoColor },
    status: { flex: 1, height: 44, justifyContent: 'center' },
    statusText: { ...text.caption, color: colors.qk_primaryColor, textAlign: 'right' },
  });
}
