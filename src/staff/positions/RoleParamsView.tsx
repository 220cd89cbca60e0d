import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { DiscountCell } from '../../components/form/DiscountCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { DropdownMenu } from '../../components/popup/DropdownMenu';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { discountFrom, discountIn } from '../../core/numbers/discount';
import {
  FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE,
  RoleParamKeys,
} from '../../core/parameters/RoleParamKeys';
import { type TextKey, t } from '../../core/texts/i18n';
import { partFault } from '../../core/texts/writtenDiscount';
import { type RoleParamsEditStore, SEARCH_DAYS } from './RoleParamsEditStore';

const SWITCHES: readonly [code: string, title: TextKey][] = [
  [RoleParamKeys.ONLY_SHOW_OWN_SALES, 'paramOnlyOwnBills'],
  [RoleParamKeys.MODIFY_SALE_BILL_OWNER, 'paramOwner'],
  [RoleParamKeys.MODIFY_SALE_BILL_OWNER_ON_EDIT, 'paramOwnerOnEdit'],
  [RoleParamKeys.MODIFY_SELECT_CUSTOMER, 'paramForbidCustomer'],
  [RoleParamKeys.MODIFY_SALE_BILL_PRODATE_ENABLE, 'paramSaleDate'],
  [RoleParamKeys.PERMIT_MODIFYING_BILL_PRO_DATE, 'paramPayDate'],
  [RoleParamKeys.ENABLE_HIDE_BILL_STORAGE, 'paramHideStock'],
  [RoleParamKeys.rofa_spu_list_stat_all_shop, 'paramAllShopsStock'],
  [FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE, 'paramForbidWipeZero'],
];

const { SALES_MIN_DISCOUNT, search_prodate_his: SEARCH_LIMIT } = RoleParamKeys;

/** How the holders of a position work with bills, and how far back they may look. */
export const RoleParamsView = observer(function RoleParamsView(props: {
  store: RoleParamsEditStore;
}) {
  const { store } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const minDiscount = store.roleParams.get(SALES_MIN_DISCOUNT);
  const days = SEARCH_DAYS.map(({ key, text }) => ({ key, title: t(text) }));
  return (
    <KeyboardAwareScrollView bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}>
      <SeparatorLine height={10} transparent />
      {SWITCHES.filter(([code]) => store.isOffered(code)).map(([code, title]) => (
        <FormSwitchCell
          key={code}
          title={t(title)}
          value={store.isOn(code)}
          onValueChange={(isOn) => store.set(code, isOn)}
        />
      ))}
      {store.isOffered(SALES_MIN_DISCOUNT) ? (
        <>
          <DiscountCell
            title={t('paramMinDiscount')}
            placeholder={t('No restrictions')}
            value={minDiscount && discountIn('percent', minDiscount)}
            onValueChangeCheck={partFault}
            onValueChange={(typed) =>
              store.set(SALES_MIN_DISCOUNT, typed && String(discountFrom('percent', typed)))
            }
          />
          <Text style={styles.note}>{t('paramMinDiscountNote')}</Text>
        </>
      ) : null}
      {store.isOffered(SEARCH_LIMIT) ? (
        <DropdownMenu items={days} onSelectItem={({ key }) => store.set(SEARCH_LIMIT, key)}>
          <ListViewTextArrowCell
            title={t('searchDaysLimit')}
            value={t(store.searchProdateHisName)}
            tapEnable={false}
          />
        </DropdownMenu>
      ) : null}
    </KeyboardAwareScrollView>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    note: { ...texts(theme).note, paddingHorizontal: 16, paddingTop: 8, paddingBottom: 16 },
  });
}
