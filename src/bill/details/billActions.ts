import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus, type RefundTopUp } from '../../core/events/EventBus';
import { EventConst } from '../../core/events/EventConst';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import { previewSale } from '../../print/previewSale';
import { BillRecordType } from '../BillRecordType';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { BillCopyAsOptions } from '../copyAs/BillCopyAsOptions';
import { exchangeGoods } from '../copyAs/exchangeGoods';
import { ScanPayWaitDialog } from '../paying/scanPay/ScanPayWaitDialog';
import { OnlinePaySvc } from '../payment/OnlinePaySvc';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import { cancelSavedBill } from '../refund/cancelSavedBill';
import { agreeToLateReturn } from '../refund/lateReturn';
import { OrderQRCodePayDialog } from '../refund/OrderQRCodePayDialog';
import { refundKey } from '../refund/refundKey';
import { SecurityCodePrompt } from '../refund/SecurityCodePrompt';
import { showcaseOrder } from '../showcase/showcaseOrder';
import { ElectronicTicketModal } from '../success/ElectronicTicketModal';
import { ElectronicTicketSvc } from '../success/ElectronicTicketSvc';
import { SALE_TICKET, shareSale } from '../success/shareSale';
import type { BillDetailsFooterOption, BillDetailsNavOption } from './billOptions';
import { copyBill } from './copyBill';
import { editBill } from './editBill';
import type { SaleBillDetailsStore } from './SaleBillDetailsStore';
import { shipBill } from './shipBill';

/** What the menu and the bar below a saved sale do. */
export function billActions(
  store: SaleBillDetailsStore,
  navigation: ScreenProps['navigation'],
): Record<BillDetailsNavOption | BillDetailsFooterOption, () => unknown> {
  const reload = () => store.load().catch(showError);

  /** Its money belongs to the accounts of its own shop. */
  function isElsewhere() {
    if (!store.isCurrShopBill) Toast.show(t('pleaseSwitchShopToControl'));
    return !store.isCurrShopBill;
  }

  async function showTicket() {
    const { data } = await withLoading(() => ElectronicTicketSvc.load(store.main?.id, SALE_TICKET));
    ElectronicTicketModal.show({ qrCode: data?.qrCode });
  }

  function cancel() {
    const { cancellable } = store;
    return cancellable && cancelSavedBill(BillType.SALE, cancellable, reload);
  }

  function pay() {
    if (isElsewhere()) return;
    ScanPayWaitDialog.show({
      model: store.onlinePayModel,
      onSuccess() {
        EventBus.emit(EventTypes.SYNC_SALE);
        reload();
      },
      onFail: reload,
    });
  }

  /** Without goods only the online money can go back. */
  async function refundMoney() {
    if (!(await ScanPayGuard.checkScanRecordRefund(true))) return;
    const securityCode = await SecurityCodePrompt.show();
    if (!securityCode) return;
    const { code, msg, data } = await withLoading(() =>
      OnlinePaySvc.refund(store.main?.id, undefined, BillType.SALE, { securityCode }),
    );
    if (data?.rechargeUrl) return awaitTopUp(data.rechargeUrl);
    if (code) throw new Error(msg);
    tellRefund();
  }

  function tellRefund() {
    Toast.success(t('refundDone'));
    EventBus.emit(EventTypes.SYNC_SALE);
  }

  /** The server gives the money back by itself when the shop has paid in what its balance lacks. */
  function awaitTopUp(qrcodeURL: string) {
    const stop = () => EventBus.off(EventConst.RefundRecharge, look);
    function look(refunds: RefundTopUp[]) {
      if (!refunds.some(({ billId }) => Number(billId) === store.main?.id)) return;
      stop();
      OrderQRCodePayDialog.dismiss();
      tellRefund();
    }
    EventBus.on(EventConst.RefundRecharge, look);
    OrderQRCodePayDialog.show({
      qrcodeURL,
      title: t('onlineBalanceTooLow'),
      subtitle: t('topUpToRefund'),
      onCancelCallback: stop,
    });
  }

  async function refund() {
    const { billItem, main, isCurrShopBill, copyAsOptions } = store;
    if (billItem && !isCurrShopBill && copyAsOptions.includes(BillCopyAsOptions.EXCHANGE)) {
      await agreeToLateReturn(billItem.main);
      return exchangeGoods(billItem, navigation, 'refundGoods');
    }
    if (isElsewhere()) return;
    if (!store.details.length) return refundMoney();
    if (main) {
      await agreeToLateReturn(main);
      await withLoading(() => refundKey(main).checkFormer());
    }
    await withLoading(() => store.readToEnd());
    navigation.navigate('SalesBillRefundSomeScreen', { billItem: store.billItem });
  }

  function printTag() {
    const [details, , styles] = store.printTag() ?? [{}, 0, new Set()];
    navigation.navigate('PrintBarcodeScreen', { SPUID: [...styles].join(), details });
  }

  function showcase() {
    const { main } = store;
    if (!main || isElsewhere()) return;
    const { totalMoney, totalNum, createdDate = main.proDate } = main;
    const customer = (main.compId > 0 && main.compName) || '';
    return showcaseOrder({ totalMoney, totalNum, customer, createdDate }, 'details');
  }

  return {
    share: () => store.main && shareSale(store.main),
    copy: () => store.billItem && copyBill(store.billItem, navigation),
    invalid: cancel,
    changeStaff: () => navigation.navigate('StaffUpdateScreen', { details: store }),
    modifyRecord: () => navigation.navigate('SaleBillModifyRecordScreen', { id: store.main?.id }),
    printTag,
    previewBill: () =>
      store.main &&
      previewSale(store.main.id, store.main.srcType === BillRecordType.SaleReturnBill),
    handOut: () => navigation.navigate('DeliveryGoodsScreen', { billId: store.main?.id }),
    expressShipping: () => shipBill(store, navigation),
    shareOrder: showcase,
    ticket: showTicket,
    pay,
    refund,
    exchange: () => store.billItem && exchangeGoods(store.billItem, navigation),
    print: () =>
      BillPrintSvc.printBill(
        {
          billType: BillType.SALE,
          printType: 'bill',
          id: store.main?.id,
          billSubType: BillSubType.SALE,
        },
        true,
      ),
    edit: () => isElsewhere() || editBill(store, navigation),
  };
}
