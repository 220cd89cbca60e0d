import { observer } from 'mobx-react-lite';
import { Fragment } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { AccountIcon } from '../../../components/icons/AccountIcon';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { seenCustomer } from '../../../core/rights/seenCustomer';
import { stores } from '../../../core/stores';
import { type TextKey, t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import type { TimesCardBill } from '../../../customer/timesCards/timesCardApi';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { BillSubType } from '../../BillSubType';
import { BillType } from '../../BillType';
import { OnlinePayModel } from '../../payment/OnlinePayModel';
import { onlinePayIcon } from '../../payment/onlinePayIcon';
import { isWaiting } from '../../payment/onlineWays';
import { ScanPayWaitDialog } from '../scanPay/ScanPayWaitDialog';

const VOID = -1;

interface Props {
  store: {
    orderData: TimesCardBill;
    /** How it was paid, in words. */
    payway: string;
  };
  /** The online payment that was missing has come. */
  onPaid?: () => void;
  onCancel?: () => void;
}

/** The bill with which a customer bought a times card. */
export const TimesCardOpenDetailView = observer(function TimesCardOpenDetailView(props: Props) {
  const { store, onPaid, onCancel } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { main, details = [], payways = [] } = store.orderData;
  const { vxCaption = {} } = main;
  const unpaid = payways.find(isWaiting);
  const wallet = onlinePayIcon(payways);
  const rows: [title: TextKey, value: string | number | undefined][] = [
    ['billNo', main.flag === VOID ? `${main.billNo} (${t('voided')})` : main.billNo],
    ['customer', seenCustomer(vxCaption.compId)],
    ['phoneNumber', main.mobile],
    ['timesCard', details[0]?.vxCaption?.timesCardId],
    ['totalTimes', main.totalTimes],
    ['money', moneyText(Number(main.totalMoney))],
    ['payway', store.payway],
    ['date', DateUtl.dateText(main.proDate)],
    ['operator', vxCaption.ownerId],
  ];

  function collect() {
    if (!unpaid) return;
    const { id: billId } = main;
    const online = { billId, containOnlinePay: true, value: unpaid.money };
    const kind = { billType: BillType.TIMES_CARD, billSubType: BillSubType.TIMES_CARD_OPEN };
    const model = Object.assign(new OnlinePayModel(), online, kind);
    ScanPayWaitDialog.show({ model, onSuccess: () => onPaid?.() });
  }

  const actions: { title: TextKey; run: () => void }[] = [
    ...(onCancel ? [{ title: 'cancelBill' as const, run: onCancel }] : []),
    ...(unpaid && !stores.commonStore.scanPayClosed
      ? [{ title: 'collectMoney' as const, run: collect }]
      : []),
  ];

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('timesCardBill')} />
      <ScrollView>
        {rows.map(([title, value]) => (
          <Fragment key={title}>
            <FormEditorCell
              title={t(title)}
              value={value}
              accessoryView={
                title === 'payway' &&
                wallet && <AccountIcon iconType={wallet} style={styles.wallet} />
              }
              readOnly
            />
            <SeparatorLine />
          </Fragment>
        ))}
        {main.rem ? (
          <View style={styles.remark}>
            <Text style={styles.remarkTitle}>{t('remark')}</Text>
            <Text style={styles.remarkText}>{main.rem}</Text>
          </View>
        ) : null}
      </ScrollView>
      {actions.length && main.flag !== VOID ? (
        <View style={[styles.footer, { marginBottom: bottom }]}>
          {actions.map(({ title, run }) => (
            <DebouncedTouchable
              key={title}
              style={styles.action}
              accessibilityRole="button"
              onPress={run}
            >
              <Text style={styles.actionText}>{t(title)}</Text>
            </DebouncedTouchable>
          ))}
        </View>
      ) : null}
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    wallet: { marginLeft: 6 },
    remark: {
      gap: 8,
      paddingVertical: 14,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    remarkTitle: text.value,
    remarkText: {
      ...text.body,
      color: colors.qk_tertiaryInfoColor,
    },
    footer: {
      height: 49,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: 24,
      paddingRight: 20,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    action: { minWidth: 44, minHeight: 44, justifyContent: 'center' },
    actionText: { ...text.name, color: colors.qk_primaryColor },
  });
}
