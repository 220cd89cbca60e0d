/*
 * Draws the customer tab of the older page: filters, a notice that leads to the newer pages, a
 * second notice while there are cards not yet bound to customers, the list itself and a bar of
 * sums. The query comes from the page's store and the rows from usePartyList, while the sums come
 * from the store's editorStore. Each row can be swiped for calling, texting and, with the right to
 * it, collecting money. Coming back from binding cards or collecting money triggers a renewal, so
 * that the page catches up with what was done elsewhere.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { BillHistoryFooterBar } from '../../bill/history/BillHistoryFooterBar';
import { HighlightText } from '../../components/form/HighlightText';
import { PagedList } from '../../components/list/PagedList';
import { SwipeRow } from '../../components/list/SwipeRow';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { UserParamKeys } from '../../core/parameters/UserParamKeys';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { figureText } from '../../core/texts/figureText';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerApiSvc, type Party } from '../CustomerApiSvc';
import { CustomerPayMode } from '../CustomerPayMode';
import { callCustomer, writeToCustomer } from '../callParty';
import { customerMoney } from '../customerMoney';
import type { CustomerIndexStore } from '../index/CustomerIndexStore';
import { PartyFilters } from '../index/PartyFilters';
import { usePartyList } from '../index/usePartyList';
import { PartyPageMode } from '../PartyPageMode';
import { PartyPaymentType } from '../PartyPaymentType';
import { TargetType } from '../TargetType';

interface Props {
  store: CustomerIndexStore;
  navigation: ScreenProps['navigation'];
}

/** Where holders of the shop's card become its customers. */
const UNBOUND = 'UnbindVipCardCustomerScreen';

/** From now on the user sees the newer pages. */
async function changeOver(navigation: ScreenProps['navigation']) {
  // The server is told first. If that fails, the error is shown and the function ends here, so
  // that neither the local parameter nor the page changes.
  try {
    await withLoading(() => CustomerApiSvc.turnNewPagesOn({ mode: 1 }));
  } catch (error) {
    return showError(error as Error);
  }
  const { commonStore } = stores;
  // Code after an await no longer runs inside an action, hence runInAction. A new object takes the
  // place of the old one, with the other parameters copied over unchanged.
  runInAction(() => {
    const changed = { [UserParamKeys.rofa_new_cust_front]: '1' };
    commonStore.userParams = { ...commonStore.userParams, ...changed };
  });
  // Replacing takes this page off the stack, so that going back doesn't lead to the older list
  // again.
  navigation.replace('CustomerIndexV2Screen', { needShowOldCustAlert: true });
}

/** The customers of the older page. */
export const VisitorCustomerListView = observer(function VisitorCustomerListView(props: Props) {
  const { store, navigation } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { editorStore } = store;
  // A function rather than a value, so whoever calls it later gets the query as it stands then and
  // not as it was at this render.
  const query = () => store.queryOf(TargetType.customer);
  const list = usePartyList(TargetType.customer, query);
  const { searchToken } = query();

  // Both loads start on mounting, and again only if a different store is handed in. Neither waits
  // for the other, so a slow or failed one doesn't hold up its neighbour.
  useEffect(() => {
    loadInBackground(() => store.loadRanks());
    loadInBackground(() => store.loadUnbindCardCustomer());
  }, [store]);

  const open = ({ id, shopId }: Party) =>
    navigation.navigate('CustomerDetailsScreen', {
      dwxxId: id,
      targetType: TargetType.customer,
      dwxxSubType: PartyPageMode.detail,
      shopId,
    });

  // The full entry is looked up in the list at the moment of the press, by id. The id and name
  // also go along on their own in dwxxData.
  const collect = ({ id, userName }: Party) =>
    navigation.navigate('CustomerPayScreen', {
      targetType: TargetType.customer,
      dwxx: list.get(id),
      name: t('receiveMoney'),
      payMode: CustomerPayMode.collectMoney,
      type: PartyPaymentType.customerReceive,
      dwxxData: { id, name: userName },
      // Renews this one customer through the editor store instead of reloading the list from the
      // start.
      completeHandler: () => editorStore.renewParty(id, TargetType.customer),
    });

  // Runs once cards have been bound on the other page. By then there may be new customers in the
  // list and no unbound cards left to give notice of, so both are loaded again.
  function renew() {
    list.reload().catch(showError);
    loadInBackground(() => store.loadUnbindCardCustomer());
  }

  // Asked once for each render and shared by the rows, instead of once for every row.
  const mayCollect = PermissionSvc.hasPermission(Features.customer.receiveMoney);
  // Calling and texting are offered on every row. Without the right to collect money the spread
  // adds an empty array, and two actions remain.
  const actionsFor = (customer: Party) => [
    {
      text: t('callPhone'),
      isSafe: true,
      onPress: () => callCustomer(customer.mobile),
    },
    {
      text: t('sms'),
      isSafe: true,
      onPress: () => writeToCustomer(customer.mobile),
    },
    ...(mayCollect ? [{ text: t('receiveMoney'), onPress: () => collect(customer) }] : []),
  ];

  // The first notice is there whatever the state, the second only while containUnbindCustomer
  // holds. The search text is handed to each cell for highlighting, and the footer gets the list's
  // isUnknown, so that it can tell sums not yet known from real ones.
  return (
    <View style={styles.page}>
      <PartyFilters store={store} type={TargetType.customer} navigation={navigation} />
      <TouchableOpacity
        style={styles.notice}
        accessibilityRole="button"
        onPress={() => changeOver(navigation)}
      >
        <Text style={styles.noticeText}>{t('clickToSwitchNewCusVersion')}</Text>
      </TouchableOpacity>
      {store.containUnbindCustomer ? (
        <TouchableOpacity
          style={styles.notice}
          accessibilityRole="button"
          onPress={() => navigation.navigate(UNBOUND, { onBindSuccess: renew })}
        >
          <Text style={styles.noticeText}>{t('pleaseAssociateCustomer')}</Text>
        </TouchableOpacity>
      ) : null}
      <View style={styles.page}>
        <PagedList<Party>
          store={list}
          autoLoad={false}
          estimatedItemSize={76}
          renderItem={({ item }) => (
            <SwipeRow rightActions={actionsFor(item)}>
              <CustomerListCell
                item={item}
                searchToken={searchToken}
                tapHandler={() => open(item)}
              />
            </SwipeRow>
          )}
        />
      </View>
      <BillHistoryFooterBar
        options={editorStore.customerSumBarDataSource}
        isUnknown={list.isUnknown}
      />
    </View>
  );
});

interface CellProps {
  item: Party;
  searchToken?: string;
  tapHandler: () => void;
}

/**
 * One row of the list: name and rank, then the number, then the money figures and, if the shop
 * uses it, the score.
 */
function CustomerListCell({ item, searchToken, tapHandler }: CellProps) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { vipColors, useScore } = stores.commonStore;
  // Ranks past the end share the last colour: with five colours, rank 7 gives min(7, 4) = 4. A
  // missing rank counts as 0. With no colours at all the index is -1, so level is undefined and
  // the stylesheet's border colour stays.
  const level = vipColors[Math.min(item.rank ?? 0, vipColors.length - 1)];
  // Each entry holds the light theme's colour first and the dark one's second.
  const color = level?.[theme.isDark ? 1 : 0];
  // A flag other than 1 greys the name. The badge depends on vxCaption.rank and only its border
  // colour on item.rank, so a customer can have a rank number and still show no badge. A missing
  // mobile shows as HIDDEN.
  return (
    <TouchableOpacity style={styles.cell} accessibilityRole="button" onPress={tapHandler}>
      <View style={styles.line}>
        <HighlightText
          style={[styles.name, item.flag !== 1 && styles.off]}
          numberOfLines={1}
          text={item.userName}
          keyword={searchToken}
          isName
        />
        {item.vxCaption?.rank ? (
          <Text style={[styles.level, color ? { borderColor: color } : undefined]}>
            {item.vxCaption.rank}
          </Text>
        ) : null}
      </View>
      <HighlightText style={styles.note} text={item.mobile ?? HIDDEN} keyword={searchToken} />
      <View style={styles.line}>
        {customerMoney(item).map(({ title, value }) => (
          <Text key={title} style={styles.figure}>{`${t(title)} ${value}`}</Text>
        ))}
        {useScore ? (
          <Text style={styles.figure}>{`${t('score')} ${figureText(item.score)}`}</Text>
        ) : null}
      </View>
    </TouchableOpacity>
  );
}

/**
 * Used by the list and by each cell. The text styles are spread first, so that the colours after
 * them win. The style called page serves twice: for the whole view, and for the box that gives the
 * list the height left over between notices and footer.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    notice: {
      paddingHorizontal: 16,
      paddingVertical: 8,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    noticeText: { ...text.note, color: colors.qk_primaryColor },
    cell: {
      gap: 6,
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: { ...text.name, flexShrink: 1, color: colors.qk_primaryInfoColor },
    off: { color: colors.qk_tertiaryInfoColor },
    level: {
      ...text.caption,
      paddingHorizontal: 6,
      borderRadius: 3,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
      color: colors.qk_tertiaryInfoColor,
    },
    note: { ...text.body, color: colors.qk_secondaryInfoColor },
    figure: { ...text.note, flex: 1, color: colors.qk_secondaryInfoColor },
  });
}
