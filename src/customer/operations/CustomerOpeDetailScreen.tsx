/*
 * Shows the customers of one crowd as a list that can be searched, filtered and exported, with a
 * head that tells its size and rule and offers messages and coupons. One store, made for the crowd
 * in the route, feeds the list, the head and its action rows. Search text and filters are put into
 * the store first and take effect with the reload that follows. Which actions appear depends on
 * the kind of crowd and on the user's rights. The actions that go on by themselves load their own
 * state on mounting.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { OpenFilterButton } from '../../components/filter/OpenFilterButton';
import { SearchView } from '../../components/filter/SearchView';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { HintMark } from '../../components/form/HintMark';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { PagedList } from '../../components/list/PagedList';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import {
  type Gradient,
  GradientColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { tellUnreached } from '../../core/market/tellUnreached';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { keepTable } from '../../platform/keepTable';
import type { Customer } from '../CustomerApiSvc';
import { customerFilterOptions } from '../index/partyFilterPanel';
import { jumpToConsumer } from '../jumpHelper';
import { PersonPicture } from '../PersonPicture';
import { CustomerOpeDetailStore } from './CustomerOpeDetailStore';
import { type CrowdItem, CustomerType } from './crowdKinds';
import { openSmsPage } from './openSmsPage';

interface Params {
  item: CrowdItem;
}

/** The customers of one crowd, and what can be sent to them. */
export const CustomerOpeDetailScreen = observer(function CustomerOpeDetailScreen(
  props: ScreenProps<Params>,
) {
  const { type, id } = props.route.params.item;
  // Another crowd in the route mounts the page anew with a store of its own. Without the key, the
  // useState inside would keep showing the first crowd. A crowd without an id is told apart by its
  // type alone.
  return <Page key={`${type}${id ?? ''}`} {...props} />;
});

const Page = observer(function Page({ navigation, route }: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CustomerOpeDetailStore(route.params.item));
  const panel = useRef<SlideFilterComponent>(null);
  // Callers don't wait for it, so a failure has to be caught and shown here.
  const reload = () => store.reload().catch(showError);

  // The text goes into the store before the reload starts, so that the reload can already ask with
  // it.
  function search(text: string) {
    store.setSearchToken(text);
    reload();
  }

  // Fetches the crowd's customers as a table and keeps it under the crowd's title.
  async function exportList() {
    // A count of 0 and a count not yet there both end here, before the server is asked for
    // anything.
    if (!store.customerNumber) {
      Toast.show(t('nothingToExport'));
      return;
    }
    try {
      const { title } = store.customerItem;
      // The loading sign spans both steps, the fetching and the keeping, and a failure in either
      // is shown below.
      await withLoading(async () => keepTable(await store.exportCustomers(), title));
    } catch (error) {
      showError(error);
    }
  }

  const edit = () =>
    navigation.navigate('CustomCrowdEditScreen', {
      id: store.customerItem.id,
      // The new name goes into the store at once, which spares loading the crowd itself again. The
      // list is reloaded because changed ranges can change who belongs to it.
      onSaved(name: string) {
        store.rename(name);
        reload();
      },
    });

  // The options and the functions are matched by place: index 0 is edit and 1 is export. A new
  // entry has to go into both arrays at the same place.
  function openMenu() {
    const options = [t('edit'), t('export')];
    ActionSheet.showActionSheetWithOptions({ title: t('more'), options }, (index) =>
      [edit, exportList][index](),
    );
  }

  // It is the presence of a key that marks the button, whatever its value, so a cleared filter
  // must leave no key behind.
  const isFiltered = Object.keys(store.slideFilterParam).length > 0;
  // A crowd of the shop's own making gets a menu with edit and export; with the others the header
  // button exports directly. The head is handed to the list as its header, so it scrolls away with
  // the rows. In the filter panel, as with the search, the store is updated before the reload.
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={store.customerItem.title}
        navigationRightItem={t(store.isCustom ? 'more' : 'export')}
        onRightClickHandler={store.isCustom ? openMenu : exportList}
      />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.search}>
          <View style={styles.page}>
            <SearchView
              historyKey="customerOperations"
              hint={t('searchByNameAndTel')}
              onTextChange={search}
            />
          </View>
          <OpenFilterButton isFiltered={isFiltered} onPress={() => panel.current?.show()} />
        </View>
        <View style={styles.page}>
          <PagedList
            store={store}
            estimatedItemSize={64}
            emptyText={t('noCusInfo')}
            keyboardShouldPersistTaps="handled"
            ListHeaderComponent={<Head store={store} navigation={navigation} />}
            renderItem={({ item }) => (
              <CustomerRow
                customer={item}
                onPress={() => jumpToConsumer(item.id, undefined, true)}
              />
            )}
          />
        </View>
      </DuoContentSafeAreaView>
      <SlideFilterComponent
        ref={panel}
        navigation={navigation}
        dataSource={store.filterDataSource}
        lazyLoadOptions={customerFilterOptions}
        onValueChanged={(values) => {
          store.updateSlideFilter(values);
          reload();
        }}
      />
    </View>
  );
});

interface HeadProps {
  store: CustomerOpeDetailStore;
  navigation: ScreenProps['navigation'];
}

/** Who the crowd is, how many, and what is done for it. */
const Head = observer(function Head({ store, navigation }: HeadProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { customerType, customerItem } = store;
  // Decides two things below: a crowd of expiring coupons has no figure for converted customers,
  // and it alone gets the reminder row.
  const isExpiring = customerType === CustomerType.CustomerTypeForCouponExpiring;
  // While the store's isUnknown holds, both figures show UNKNOWN_SUM, so that nobody takes an
  // unfinished count for a real one. Each rule line is made of pieces, of which those marked isVar
  // stand out in colour. The greeting and the birthday coupons belong to the birthday crowd, while
  // sending coupons is offered for any crowd to those with the right to grant them. The page for
  // sending gets the store itself as its crowd.
  return (
    <View style={styles.head}>
      <View style={styles.card}>
        <View style={styles.figures}>
          <View style={styles.figure}>
            <Text style={styles.number}>
              {store.isUnknown ? UNKNOWN_SUM : store.customerNumber}
            </Text>
            <Text style={styles.caption} numberOfLines={1}>
              {customerItem.title}
            </Text>
          </View>
          {isExpiring ? null : (
            <View style={styles.figure}>
              <Text style={styles.number}>
                {store.isUnknown ? UNKNOWN_SUM : store.customerRecentConvertNum}
              </Text>
              <View style={styles.explained}>
                <Text style={styles.caption}>{t('convertedCustomer')}</Text>
                <HintMark message={t('convertedTip')} />
              </View>
            </View>
          )}
        </View>
        {store.ruleLines.map((pieces, line) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the sentences come all at once
          <Text key={line} style={styles.rule}>
            {pieces.map(({ itemContent, isVar }, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: and so do their pieces
              <Text key={place} style={isVar && styles.active}>
                {itemContent}
              </Text>
            ))}
          </Text>
        ))}
      </View>
      {customerType === CustomerType.CustomerTypeForBirthday ? (
        <>
          <Greeting store={store} />
          <BirthdayCoupons store={store} navigation={navigation} />
        </>
      ) : null}
      {isExpiring ? <Reminder store={store} /> : null}
      {PermissionSvc.hasPermission(Features.coupons.grant) ? (
        <ActionRow
          icon="zengzhiyingyong-xianshizhekou"
          color={GradientColors.blue}
          title={t('sendCoupons')}
          detail={t('attractCusToShop')}
          onPress={() => navigation.navigate('IssueCouponsScreen', { crowd: store })}
        />
      ) : null}
    </View>
  );
});

/** What sends nothing can still be switched off. */
const mayWrite = (isOn = false) =>
  PermissionSvc.hasPermissionAndShowMessage(Features.appMarket.sms) &&
  (isOn || !tellUnreached('sms'));

/**
 * The row for birthday messages. It only shows whether they are on; the switching itself is left
 * to the page it opens.
 */
const Greeting = observer(function Greeting({ store }: Pick<HeadProps, 'store'>) {
  // Taken off the store and called on its own, so it has to stay bound to the store if it uses
  // this.
  const { getBirthdayCatSetting } = store;
  useEffect(() => {
    loadInBackground(getBirthdayCatSetting);
  }, [getBirthdayCatSetting]);
  return (
    <ActionRow
      icon="yingyong-duanxin"
      color={GradientColors.green}
      title={t('birthdayGreeting')}
      detail={t('birthdayGreetingTip')}
      isOn={store.birCatStateOpen}
      onPress={() => {
        // Called without an argument, so it counts as off and the check for unreached messages
        // applies even when the greeting is on. The press opens a page here and doesn't switch
        // anything off.
        if (mayWrite()) {
          // The setting is loaded again by the callback, since it may have been changed on the
          // page that opens.
          openSmsPage('birthday', () => loadInBackground(getBirthdayCatSetting));
        }
      }}
    />
  );
});

/**
 * The row for coupons that go out by themselves on birthdays. It works like the greeting above,
 * but with the right to the coupon rules in place of the one for messages.
 */
const BirthdayCoupons = observer(function BirthdayCoupons({ store, navigation }: HeadProps) {
  // Called apart from the store as well, so the same need for binding holds.
  const { fetchGiveCoupsPlanStatus: load } = store;
  useEffect(() => {
    loadInBackground(load);
  }, [load]);
  return (
    <ActionRow
      icon="home-calendar"
      color={GradientColors.pink}
      title={t('birthdayCoupon')}
      detail={t('birthdayCouponTip')}
      isOn={store.birCouponsStateOpen}
      onPress={() => {
        const { rules } = Features.coupons;
        // This right has its own text for refusal, and the press ends here without opening
        // anything.
        if (!PermissionSvc.hasPermissionAndShowMessage(rules, t('notAutoSendPre'))) return;
        // The callback loads the plan's status again, so that the badge can follow what was set on
        // that page.
        navigation.navigate('BirthdayToSendCoupons', { callback: () => loadInBackground(load) });
      }}
    />
  );
});

/**
 * The row that turns the reminder of expiring coupons on and off in place, after a question to the
 * user.
 */
const Reminder = observer(function Reminder({ store }: Pick<HeadProps, 'store'>) {
  // The function below keeps the isOn of its render, so the checks and the wording of the question
  // agree with the badge that the user pressed.
  const { getCouponsRemindSetting, couponsRemindStateOpen: isOn } = store;
  useEffect(() => {
    loadInBackground(getCouponsRemindSetting);
  }, [getCouponsRemindSetting]);

  // Goes through rights, signature and confirmation in this order, and each of them can end it
  // before anything is switched.
  async function change() {
    // The right to send messages is needed in both directions. With isOn true the check for
    // unreached messages is skipped, so the reminder can be turned off even where messages don't
    // get through.
    if (!mayWrite(isOn)) return;
    try {
      // No message goes out unsigned.
      if (!isOn && !(await withLoading(() => store.hasSmsSign()))) {
        // Hands over change itself as the follow-up, so a later call starts again from the rights
        // check, and the signature is asked for once more. The return keeps this run from going on
        // to the question without a signature.
        await openSmsPage('sign', change);
        return;
      }
      const message = t(isOn ? 'turnOffCouponReminder' : 'turnOnCouponReminder');
      // Asked only after the signature is settled, so nobody confirms something that can't be
      // turned on yet. A refusal leaves everything as it was.
      if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
      // No direction is passed, so the store has to work it out from its own state.
      await withLoading(() => store.switchCouponsRemind());
    } catch (error) {
      showError(error);
    }
  }

  return (
    <ActionRow
      icon="youhuiquandaoqikehu-youhuiquandaoqitongzhi"
      color={GradientColors.blue}
      title={t('couponExpiringNoti')}
      detail={t('couponExpiringNotiTip')}
      isOn={isOn}
      onPress={change}
    />
  );
});

interface ActionProps {
  icon: IconName;
  color: Gradient;
  title: string;
  detail: string;
  /** Of something that goes on by itself. */
  isOn?: boolean;
  onPress: () => void;
}

/**
 * Draws each action in the head. An isOn of undefined and one of false mean different things:
 * undefined leaves out the badge, as for sending coupons or a state not loaded yet, while false
 * shows it as not enabled.
 */
function ActionRow({ icon, color, title, detail, isOn, onPress }: ActionProps) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <TouchableOpacity
      style={[styles.card, styles.action]}
      accessibilityRole="button"
      onPress={onPress}
    >
      <FuncIcon name={icon} backgroundColor={color} viewSize={48} showShadow={false} />
      <View style={styles.page}>
        <View style={styles.explained}>
          <Text style={styles.title}>{title}</Text>
          {isOn === undefined ? null : (
            <Text style={[styles.state, isOn && styles.on]}>
              {t(isOn ? 'isEnabled' : 'notEnabled')}
            </Text>
          )}
        </View>
        <Text style={styles.caption}>{detail}</Text>
      </View>
      <IconFont name="ic_arrow_10" size={12} color={theme.colors.qk_quaternaryInfoColor} />
    </TouchableOpacity>
  );
}

/**
 * One customer of the crowd: picture, name and number, with the rank at the end of the row if
 * there is one.
 */
function CustomerRow({ customer, onPress }: { customer: Customer; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The default applies when mobile is undefined, so the row keeps its second line.
  const { userName, mobile = HIDDEN, gender, vxCaption } = customer;
  // The picture takes no touches of its own, so a press on it falls through to the row and opens
  // the customer.
  return (
    <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={onPress}>
      <View pointerEvents="none">
        <PersonPicture name={userName} uri={vxCaption?.avatar} gender={gender} />
      </View>
      <View style={styles.who}>
        <Text style={styles.name} numberOfLines={1}>
          {userName}
        </Text>
        <Text style={styles.caption}>{mobile}</Text>
      </View>
      <Text style={styles.caption}>{vxCaption?.rank}</Text>
    </TouchableOpacity>
  );
}

/**
 * Shared by the page, the head, the action rows and the customer rows, which each build it from
 * the theme. An action row lays action over card: 12 replaces the vertical padding of 16, which
 * stays at the sides. The style on comes after state and recolours both text and border. The title
 * takes its font from heading but its size from value.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    active: { color: colors.qk_primaryColor },
    head: { padding: 10, gap: 10 },
    card: {
      padding: 16,
      gap: 10,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    figures: { flexDirection: 'row' },
    figure: { flex: 1, gap: 4 },
    number: text.figure,
    caption: text.caption,
    explained: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    rule: text.body,
    action: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 12 },
    title: { ...text.heading, fontSize: text.value.fontSize, marginBottom: 3 },
    state: {
      ...text.caption,
      paddingHorizontal: 5,
      borderWidth: 1,
      borderRadius: 3,
      borderColor: colors.qk_tertiaryInfoColor,
    },
    on: { color: colors.qk_primaryColor, borderColor: colors.qk_primaryColor },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    who: { flex: 1, gap: 2 },
    name: text.name,
  });
}
