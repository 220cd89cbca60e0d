/*
 * Shows a saved recharge or receipt, prints it and offers the ways on. The bill comes whole in the
 * route's params, so this page itself reads nothing before it can draw. One print function serves
 * the printer key, the automatic print after opening and the button. At the bottom isForBill
 * decides: a payment made within a bill can lead back there, and any other one ends or makes room
 * for an empty form.
 */
import { useEffect, useEffectEvent } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { BillResult } from '../../bill/editor/BillResult';
import { showcaseOrder } from '../../bill/showcase/showcaseOrder';
import { BillSuccessView } from '../../bill/success/BillSuccessView';
import { paymentInfo } from '../../bill/success/paymentInfo';
import { printAtOnce } from '../../bill/success/printAtOnce';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { OnlinePayInvitation } from '../../finance/onlinePay/OnlinePayInvitation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import { usePrintKey } from '../../print/usePrintKey';
import { canShowRecharge } from './canShowRecharge';

/**
 * completeHandler isn't called here; it is handed on to the next form, which needs it for its own
 * payment.
 */
interface Params {
  data: BillResult;
  completeHandler?: () => void;
  /** An open bill goes on afterwards. */
  isForBill?: boolean;
}

/**
 * billType names the kind of bill to print, and also decides whether the row for the showcase
 * order can appear.
 */
interface Props extends ScreenProps<Params> {
  billType: 'recharge' | 'receipt';
  title: string;
  /** The page on which the next payment is entered. */
  form: string;
}

/** Says what was paid, prints it, and leads back or on to the payment of somebody else. */
export function PaymentSuccessPage({ navigation, route, billType, title, form }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The inset is added to the 14 below the buttons: with an inset of 34 the bar keeps 48 free.
  const { bottom } = useSafeAreaInsets();
  const { data, completeHandler, isForBill } = route.params;
  const { val, billNo, customer, date, totalMoney, totalSum, createdDate } = data;
  // The showcase order works with this sum, while the row of what was received keeps totalMoney.
  const credited = Number(totalSum);
  // It is a new function at each drawing, which matters for the effect below.
  const print = () => BillPrintSvc.printBill({ printType: 'bill', billType, id: val });
  usePrintKey(print);

  // Lets the effect call the print function of the latest drawing without depending on it. As a
  // dependency, the changing function would run the effect again at each drawing and could print
  // the same bill repeatedly.
  const followUp = useEffectEvent(() => void printAtOnce(billType, print));
  // The empty list ties the automatic print to the opening of the page, not to its later drawings.
  useEffect(() => followUp(), []);

  // The titles serve as keys of the rows too, so what paymentInfo adds must not repeat one of
  // these three or name a title twice.
  const rows = [
    { title: t('billno'), value: billNo },
    { title: t('customer'), value: customer },
    { title: t('receivedShort'), value: moneyText(Number(totalMoney)) },
    ...paymentInfo(data),
  ];
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('billIsSaved')} />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.content}>
          <BillSuccessView title={title} />
          <View style={styles.rows}>
            {rows.map((row) => (
              <FormEditorCell key={row.title} {...row} readOnly />
            ))}
            {billType === 'recharge' && canShowRecharge(credited, date) ? (
              <FormEditorCell
                title={t('showcaseOrder')}
                onPress={() =>
                  showcaseOrder(
                    { totalMoney: credited, totalNum: 0, customer, createdDate },
                    'rechargeSuccess',
                  )
                }
              />
            ) : null}
          </View>
          <OnlinePayInvitation />
        </ScrollView>
        <View style={[styles.bar, { paddingBottom: 14 + bottom }]}>
          <ConfirmButton text={t('print')} isOutlined onClick={print} />
          {isForBill ? (
            <ConfirmButton text={t('backToBill')} onClick={() => navigation.goBack()} />
          ) : (
            <>
              <ConfirmButton text={t('done')} isOutlined onClick={() => navigation.goBack()} />
              <ConfirmButton
                text={t('billAgain')}
                onClick={() => navigation.replace(form, { completeHandler })}
              />
            </>
          )}
        </View>
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles({ colors }: Theme) {
  // The content and the bar share the width limit of 640 and are both centred, so that their edges
  // stay in line on a wide screen.
  return StyleSheet.create({
    content: { width: '100%', maxWidth: 640, alignSelf: 'center', paddingBottom: 14 },
    // Goes on below the card at the top as if it were one with it.
    rows: {
      marginHorizontal: 14,
      overflow: 'hidden',
      borderWidth: 1,
      borderTopWidth: 0,
      borderColor: colors.qk_primaryBorderColor,
      borderBottomLeftRadius: 15,
      borderBottomRightRadius: 15,
    },
    bar: { width: '100%', maxWidth: 640, alignSelf: 'center', gap: 10, paddingHorizontal: 30 },
  });
}
