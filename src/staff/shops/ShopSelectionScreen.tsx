import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { ShopSelectFooter, ShopSelectOption } from '../../components/filter/ShopMultiSelect';
import {
  ALL_SHOPS_LABEL,
  ALL_SHOPS_VALUE,
  type ShopChoice,
  useShopSelect,
} from '../../components/filter/useShopSelect';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface ChosenShop {
  id: number;
  unitId: number;
  name: string;
  addr: string;
  logoFileId: string;
}

interface Params {
  /** The shops chosen so far, by record or by id. Records stay even where this list lacks them. */
  chooseList?: (Pick<ChosenShop, 'id' | 'name'> & Partial<ChosenShop>)[];
  ids?: (number | string)[];
  readOnly?: boolean;
  /** Only those in which the user himself may work. */
  onlyOwn?: boolean;
  /** Offers "all shops", which comes back as an empty list. True where that is the present choice. */
  defaultChooseAllShop?: boolean;
  /** Gives `null` instead of an empty list when nothing is chosen. */
  emptyReturnNull?: boolean;
  /** False keeps the current shop among the chosen ones. */
  enableRemoveCurrShop?: boolean;
  onSuccess?: (shops: ChosenShop[] | null) => void;
  onShopDidSelected?: (shops: ChosenShop[]) => void;
}

function startOf({ chooseList = [], ids, defaultChooseAllShop }: Params) {
  const chosen = (ids ?? chooseList.map(({ id }) => id)).map(String);
  return chosen.length || !defaultChooseAllShop ? chosen : [ALL_SHOPS_VALUE];
}

/** The shops of the unit, and those chosen before that its list lacks. */
function shopsToChoose({ chooseList = [], onlyOwn }: Params): ChosenShop[] {
  const { shopManageStore } = stores;
  const own = onlyOwn && new Set(shopManageStore.shopsInCurrUnit.map(({ id }) => id));
  const allShops = shopManageStore.allShops.filter(({ id }) => !own || own.has(id));
  const listed = new Set(allShops.map(({ id }) => Number(id)));
  const unlisted = chooseList.filter(({ id }) => !listed.has(Number(id)));
  const { unitId } = stores.commonStore;
  return [
    ...allShops.map((shop) => ({
      id: shop.id,
      unitId: shop.unitId,
      name: shop.name,
      addr: shop.address,
      logoFileId: shop.logoFileId,
    })),
    ...unlisted.map((shop) => ({ unitId, addr: '', logoFileId: '', ...shop })),
  ];
}

/** Chooses several shops of the unit. */
export const ShopSelectionScreen = observer(function ShopSelectionScreen(
  props: ScreenProps<Params>,
) {
  const { params } = props.route;
  const styles = withPropsStyles(useTheme(), getStyles);
  const shops = shopsToChoose(params);
  const kept =
    params.enableRemoveCurrShop === false ? String(stores.commonStore.shopId) : undefined;
  const [start] = useState(() => startOf(params));
  const select = useShopSelect({ value: start, multiple: true, onChange: finish });
  const isAll = select.isSelected(ALL_SHOPS_VALUE);
  const isKept = (shop: string) => shop === kept && !isAll;

  const { emptiness } = useReading(() => stores.shopManageStore.loadAllShops());

  function finish(choice: ShopChoice) {
    const chosen = shops.filter(({ id }) => choice.includes(String(id)) || isKept(String(id)));
    props.navigation.goBack();
    params.onShopDidSelected?.(chosen);
    params.onSuccess?.(params.emptyReturnNull && !isAll && !chosen.length ? null : chosen);
  }

  const options = shops.map(({ id, name }) => ({ value: String(id), label: name }));
  if (params.defaultChooseAllShop !== undefined) {
    options.unshift({ value: ALL_SHOPS_VALUE, label: ALL_SHOPS_LABEL() });
  }
  return (
    <DuoContentSafeAreaView style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseShop')} />
      <ScrollView style={styles.list}>
        {shops.length ? null : emptiness}
        {options.map((option) => (
          <ShopSelectOption
            key={option.value}
            {...option}
            selected={select.isSelected(option.value) || isKept(option.value)}
            onSelect={(shop) => {
              if (!params.readOnly && !isKept(shop)) select.handleSelect(shop);
            }}
          />
        ))}
      </ScrollView>
      {params.readOnly ? null : (
        <ShopSelectFooter showReset onReset={select.handleReset} onConfirm={select.handleConfirm} />
      )}
    </DuoContentSafeAreaView>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_secondaryBackgroundColor },
    list: { flex: 1 },
  });
}
