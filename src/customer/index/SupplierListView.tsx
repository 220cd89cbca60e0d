import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { BillHistoryFooterBar } from '../../bill/history/BillHistoryFooterBar';
import { HighlightText } from '../../components/form/HighlightText';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { type EmptyOffer, PagedList } from '../../components/list/PagedList';
import { RowTitle, RowWithButtons } from '../../components/list/RowWithButtons';
import { SwipeRow } from '../../components/list/SwipeRow';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { balanceFigure } from '../balanceFigure';
import type { Party } from '../CustomerApiSvc';
import { CustomerPayMode } from '../CustomerPayMode';
import { callSupplier, writeToSupplier } from '../callParty';
import { PartyPageMode } from '../PartyPageMode';
import { PartyPaymentType } from '../PartyPaymentType';
import { TargetType } from '../TargetType';
import type { CustomerIndexStore } from './CustomerIndexStore';
import { SmallButton } from './CustomerItemCell';
import { PartyFilters } from './PartyFilters';
import { usePartyList } from './usePartyList';

interface Props {
  store: CustomerIndexStore;
  navigation: ScreenProps['navigation'];
  emptyOffer?: EmptyOffer;
}

/** The suppliers with what stands between them and the shop. */
export const SupplierListView = observer(function SupplierListView(props: Props) {
  const { store, navigation, emptyOffer } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { editorStore } = store;
  const query = () => store.queryOf(TargetType.supplier);
  const list = usePartyList(TargetType.supplier, query);
  const { searchToken, shopId } = query();
  const isNarrowed = searchToken || shopId || store.isFiltered(TargetType.supplier);

  const open = ({ id }: Party) =>
    navigation.navigate('CustomerDetailScreen', {
      dwxxId: id,
      targetType: TargetType.supplier,
      dwxxSubType: PartyPageMode.detail,
    });

  function pay({ id, name }: Party) {
    navigation.navigate('CustomerPayScreen', {
      targetType: TargetType.supplier,
      dwxx: list.get(id),
      name: t('payingMoney'),
      payMode: CustomerPayMode.payMoney,
      type: PartyPaymentType.supplierPay,
      dwxxData: { id, name },
      completeHandler: () => editorStore.renewParty(id, TargetType.supplier),
    });
  }

  const mayPay = stores.commonStore.hasPermission(Features.provider.payingMoney);
  return (
    <View style={styles.page}>
      <PartyFilters store={store} type={TargetType.supplier} navigation={navigation} />
      <UseGuideView
        title={t('swipeLeftForSupplierTip')}
        storageKey="supplierListView"
        rowCount={list.dataSource.length}
      />
      <View style={styles.page}>
        <PagedList<Party>
          store={list}
          autoLoad={false}
          estimatedItemSize={76}
          emptyText={isNarrowed ? undefined : t('noSuppliersYet')}
          emptyOffer={emptyOffer}
          renderItem={({ item }) => (
            <SupplierListCell
              item={item}
              searchToken={searchToken}
              tapHandler={() => open(item)}
              onPay={mayPay ? () => pay(item) : undefined}
            />
          )}
        />
      </View>
      <BillHistoryFooterBar
        options={editorStore.supplierSumBarDataSource}
        isUnknown={list.isUnknown}
      />
    </View>
  );
});

interface CellProps {
  item: Party;
  searchToken?: string;
  tapHandler: () => void;
  onPay?: () => void;
}

function SupplierListCell({ item, searchToken, tapHandler, onPay }: CellProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const seesName = PermissionSvc.hasGeneralPermission(Generals.provider);
  const balance = balanceFigure(item.balance, TargetType.supplier);
  const isOff = item.flag !== 1;
  const actions = [
    {
      text: t('callPhone'),
      isSafe: true,
      onPress: () => callSupplier(item.telephone),
    },
    {
      text: t('sms'),
      isSafe: true,
      onPress: () => writeToSupplier(item.telephone),
    },
    ...(onPay ? [{ text: t('payingMoney'), onPress: onPay }] : []),
  ];
  return (
    <SwipeRow rightActions={actions}>
      <RowWithButtons style={styles.cell} onPress={tapHandler}>
        <View style={styles.line}>
          <RowTitle style={styles.title} onPress={tapHandler}>
            <HighlightText
              style={[styles.name, isOff && styles.off]}
              numberOfLines={1}
              text={seesName ? item.name : HIDDEN}
              keyword={searchToken}
              isName
            />
          </RowTitle>
          {isOff ? <Text style={styles.note}>{t('stopped')}</Text> : null}
          <Text style={styles.money}>{`${t(balance.title)} ${balance.value}`}</Text>
        </View>
        <View style={styles.line}>
          <HighlightText
            style={styles.phone}
            text={item.telephone || t('noPhone')}
            keyword={searchToken}
          />
          {item.telephone ? (
            <SmallButton title={t('callPhone')} onPress={() => callSupplier(item.telephone)} />
          ) : null}
        </View>
        {item.vxCaption?.addrId ? <Text style={styles.note}>{item.vxCaption.addrId}</Text> : null}
      </RowWithButtons>
    </SwipeRow>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    cell: {
      gap: 6,
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    title: { flex: 1 },
    name: { ...text.name, color: colors.qk_primaryInfoColor },
    off: { color: colors.qk_tertiaryInfoColor },
    note: { ...text.note, color: colors.qk_tertiaryInfoColor },
    money: { ...text.body, color: colors.qk_primaryInfoColor },
    phone: { ...text.body, flex: 1, color: colors.qk_secondaryInfoColor },
  });
}
