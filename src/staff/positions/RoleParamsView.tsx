import { observer } from 'mobx-react-lite';
import { ScrollView } from 'react-native';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { DropdownMenu } from '../../components/popup/DropdownMenu';
import { type TextKey, t } from '../../core/i18n';
import { RoleParamKeys } from '../../core/RoleParamKeys';
import { type RoleParamsEditStore, SEARCH_DAYS } from './RoleParamsEditStore';

const SWITCHES: readonly [code: string, title: TextKey][] = [
  [RoleParamKeys.ONLY_SHOW_OWN_SALES, 'paramOnlyOwnBills'],
  [RoleParamKeys.MODIFY_SALE_BILL_OWER, 'paramOwner'],
  [RoleParamKeys.MODIFY_SALE_BILL_OWER_ON_EDIT, 'paramOwnerOnEdit'],
  [RoleParamKeys.MODIFY_SELECT_CUSTOMER, 'paramForbidCustomer'],
  [RoleParamKeys.MODIFY_SALE_BILL_PRODATE_ENABLE, 'paramSaleDate'],
  [RoleParamKeys.PERMIT_MODIFYING_BILL_PRO_DATE, 'paramPayDate'],
  [RoleParamKeys.ENABLE_HIDE_BILL_STORAGE, 'paramHideStock'],
];

/** How the holders of a position work with bills, and how far back they may look. */
export const RoleParamsView = observer(function RoleParamsView(props: {
  store: RoleParamsEditStore;
}) {
  const { store } = props;
  const days = SEARCH_DAYS.map(({ key, text }) => ({ key, title: t(text) }));
  return (
    <ScrollView>
      <SeparatorLine height={10} transparent />
      {SWITCHES.map(([code, title]) => (
        <FormSwitchCell
          key={code}
          title={t(title)}
          value={store.isOn(code)}
          onValueChange={(isOn) => store.set(code, isOn)}
        />
      ))}
      <DropdownMenu
        items={days}
        onSelectItem={({ key }) => store.set(RoleParamKeys.search_prodate_his, key)}
      >
        <ListViewTextArrowCell
          title={t('searchDaysLimit')}
          value={t(store.searchProdateHisName)}
          tapEnable={false}
        />
      </DropdownMenu>
    </ScrollView>
  );
});
