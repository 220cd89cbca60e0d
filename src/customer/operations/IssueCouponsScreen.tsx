import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { withConsent } from '../../bill/refund/withConsent';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { SwipeRow } from '../../components/list/SwipeRow';
import { DatePicker } from '../../components/picker/DatePicker';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { tellUnreached } from '../../core/market/tellUnreached';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { couponsText } from '../../core/texts/couponsText';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import { askCouponCount } from '../../marketing/coupons/askCouponCount';
import type { CouponChoice } from '../../marketing/coupons/choosing/CommonSelectCouponsStore';
import { couponName } from '../../marketing/coupons/couponName';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CustomerOpeDetailStore } from './CustomerOpeDetailStore';
import { IssueCouponsStore } from './IssueCouponsStore';
import { openSmsPage } from './openSmsPage';

const MOST = 99;

/** Gives coupons to everybody in a crowd, and tells them if the shop wants to. */
export const IssueCouponsScreen = observer(function IssueCouponsScreen(
  props: ScreenProps<{ crowd: CustomerOpeDetailStore }>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new IssueCouponsStore(route.params.crowd));
  const { crowd, couponsNeedVip } = store;
  useEffect(() => {
    store.findReceivers().catch(showError);
  }, [store]);
  const isSending = useRef(false);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  const choose = () =>
    navigation.navigate('CommonSelectCouponsScreen', {
      selected: store.choice,
      onConfirm: (choice: CouponChoice[]) => store.handleCouponsSelect(choice),
    });

  async function askForCredit() {
    const message = t('smsNotEnough', { count: store.smsEstimateNum });
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    await openSmsPage('recharge', () => {
      Toast.success(t('rechargeSuccess'));
      store.getSmsBalance().catch(showError);
    });
  }

  async function send() {
    const { fault } = store;
    if (fault) {
      Toast.show(fault);
      return;
    }
    await withLoading(() => store.countAgain());
    if (store.lacksCredit) {
      await askForCredit();
      return;
    }
    const message = t('issueConfirm', { count: store.count });
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    const count = await withConsent((consent) =>
      withLoading(() => store.sendCouponsFromCustOperation(consent)),
    );
    Toast.success(t('couponsIssued', { count }));
    navigation.goBack();
  }

  async function handleSend() {
    if (isSending.current) return;
    isSending.current = true;
    try {
      await send();
    } catch (error) {
      showError(error);
    } finally {
      isSending.current = false;
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('sendCoupons')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.form}>
          <Text style={styles.crowd}>
            {`${crowd.customerItem.title}  ${t('customersInTotal', { count: store.count })}`}
            {couponsNeedVip ? `\n${t('couponsForMembersOnly')}` : null}
          </Text>
          <FormEditorCell
            title={t('chooseCoupons')}
            required
            placeholder={t('pleaseSelect')}
            onPress={choose}
          />
          {store.choice.map((one) => (
            <CouponRow key={one.coupons.id} store={store} choice={one} />
          ))}
          <SeparatorLine height={10} transparent />
          <Notice store={store} />
        </ScrollView>
        <FormFooter
          text={t('issueToCount', { count: store.count })}
          disabled={!store.count}
          onClick={handleSend}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  store: IssueCouponsStore;
  choice: CouponChoice;
}

const CouponRow = observer(function CouponRow({ store, choice }: RowProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { coupons, num } = choice;
  const set = (count: number) => store.setNum(coupons, count);
  const remove = { text: t('delete'), onPress: () => set(0) };
  return (
    <SwipeRow rightActions={[remove]}>
      <View style={styles.row}>
        <Text style={styles.name} numberOfLines={1}>
          {couponName(coupons)}
        </Text>
        <Touchable
          hitSlop={8}
          accessibilityRole="button"
          accessibilityLabel={t('onePieceLess')}
          onPress={() => set(num - 1)}
        >
          <IconFont name="jian" size={30} color={colors.qk_primaryColor} />
        </Touchable>
        <Touchable
          hitSlop={8}
          accessibilityRole="button"
          onPress={() => askCouponCount(t('singlePeoSendNumber'), num, set)}
        >
          <Text style={styles.count}>{couponsText(num)}</Text>
        </Touchable>
        <Touchable
          style={num >= MOST && styles.closed}
          hitSlop={8}
          disabled={num >= MOST}
          accessibilityRole="button"
          accessibilityLabel={t('add')}
          onPress={() => set(num + 1)}
        >
          <IconFont name="jia" size={30} color={colors.qk_primaryColor} />
        </Touchable>
      </View>
    </SwipeRow>
  );
});

/** The text message that goes with the coupons. */
const Notice = observer(function Notice({ store }: Pick<RowProps, 'store'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { msgNotiState, templateModel, smsSign, dateStr } = store;

  function turn(isOn: boolean) {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.appMarket.sms)) return;
    if (isOn && tellUnreached('sms')) return;
    store.setNotice(isOn);
    if (isOn) store.loadSms().catch(showError);
  }

  const recharge = () =>
    openSmsPage('recharge', () => {
      Toast.success(t('rechargeSuccess'));
      store.getSmsBalance().catch(showError);
    });

  return (
    <>
      <FormSwitchCell title={t('smsNotice')} value={msgNotiState} onValueChange={turn} />
      {msgNotiState ? (
        <>
          <SeparatorLine />
          <FormEditorCell
            title={t('smsTemplate')}
            required
            value={templateModel && t('chosen')}
            placeholder={t('pleaseSelect')}
            onPress={() =>
              openSmsPage('template', (template) => template && store.setTemplate(template))
            }
          />
          {templateModel ? <Text style={styles.content}>{templateModel.content}</Text> : null}
          <SeparatorLine />
          <FormEditorCell
            title={t('smsSign')}
            required
            value={smsSign}
            placeholder={t('pleaseSetSmsSign')}
            onPress={() => openSmsPage('sign', () => store.checkSmsSetting().catch(showError))}
          />
          <SeparatorLine />
          <DatePicker
            value={dateStr ? new Date(`${dateStr}T00:00:00`) : shopNow()}
            minDate={shopNow()}
            onOk={(date) => store.setDate(DateUtl.dateStr(date))}
          >
            <FormEditorCell
              title={t('smsPlannedDate')}
              value={DateUtl.dateText(dateStr)}
              placeholder={t('sendAtOnce')}
            />
          </DatePicker>
          <SeparatorLine />
          <FormEditorCell
            title={t('smsEstimate')}
            readOnly
            value={t('smsPieces', { count: store.smsEstimateNum })}
          />
          <SeparatorLine />
          <FormEditorCell
            title={t('smsCredit')}
            value={t('smsPieces', { count: store.availableBal })}
            onPress={recharge}
          />
        </>
      ) : null}
    </>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    form: { paddingBottom: 20 },
    crowd: { ...text.note, paddingHorizontal: 16, paddingVertical: 12 },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      minHeight: 52,
      paddingLeft: 16,
      paddingRight: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { ...text.value, flex: 1 },
    count: { ...text.value, minWidth: 36, textAlign: 'center' },
    closed: { opacity: 0.2 },
    content: {
      ...text.note,
      paddingHorizontal: 16,
      paddingBottom: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
