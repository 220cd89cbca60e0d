import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ShopSelectOption } from '../../../components/filter/ShopMultiSelect';
import { FormFooter } from '../../../components/form/FormFooter';
import { showError } from '../../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { PriceRule, ShopChoice } from './PriceRule';
import { isAllDisabled, isTaken, startChoice, toggleShopSelection } from './shopChoice';

interface Params {
  shopIds: PriceRule['shopIds'];
  /** The shops that other rules are for. */
  takenShops?: 'all' | number[];
  onConfirm: (choice: ShopChoice) => void;
}

/** Chooses the shops of a price rule; no shop has two. */
export const ShopSelectScreen = observer(function ShopSelectScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { shopIds, takenShops = [], onConfirm } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [choice, setChoice] = useState(() => startChoice(shopIds));
  const { allShops } = stores.shopManageStore;

  useEffect(() => {
    stores.shopManageStore.loadAllShops().catch(showError);
  }, []);

  function confirm() {
    onConfirm(choice);
    navigation.goBack();
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseShop')} />
      <DuoContentSafeAreaView style={styles.page}>
        <ScrollView style={styles.page}>
          <ShopSelectOption
            style={styles.shop}
            value="-1"
            label={t('allShops')}
            selected={choice.isAllSelected}
            disabled={isAllDisabled(takenShops)}
            onSelect={() => setChoice({ isAllSelected: true, selectedShopIds: [] })}
          />
          {allShops.map(({ id, name }) => (
            <ShopSelectOption
              key={id}
              style={styles.shop}
              value={String(id)}
              label={name}
              selected={choice.selectedShopIds.some((one) => String(one) === String(id))}
              disabled={isTaken(id, takenShops)}
              onSelect={() => setChoice((now) => toggleShopSelection(now, Number(id)))}
            />
          ))}
        </ScrollView>
        <FormFooter text={t('confirm')} onClick={confirm} />
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_secondaryBackgroundColor },
    shop: { height: 50 },
  });
}
