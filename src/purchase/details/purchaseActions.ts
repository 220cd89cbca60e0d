import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import { BillCopyAsOptions, type CopyAsOption } from '../../bill/copyAs/BillCopyAsOptions';
import { copyBillAs } from '../../bill/copyAs/copyBillAs';
import { cancelSavedBill } from '../../bill/refund/cancelSavedBill';
import { shareLink } from '../../components/picture/shareLink';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import {
  FooterOptionType,
  NaviOptionType,
  type PurchaseDetailsStore,
} from './PurchaseDetailsStore';

const { PURCHASE_BILL, PURCHASE_ORDER, PURCHASE_RETURN, TRANSFERS_BILL } = BillCopyAsOptions;

/** Goods that the shop has deleted can't be on a bill that is saved again. */
function tellDeletedGoods(documentType: string) {
  AppAlert.alert(
    t('businessPromptDeletedGoodsEditTitle', { documentType }),
    t('businessPromptDeletedGoodsEditMessage', { documentType }),
    [{ text: t('back') }],
  );
}

/** What the menu and the bar below a saved purchase do. */
export function purchaseActions(
  store: PurchaseDetailsStore,
  navigation: ScreenProps['navigation'],
) {
  const copyAs = async (option: CopyAsOption) => {
    const bill = store.bill;
    const keepsParty = [PURCHASE_BILL, PURCHASE_ORDER, PURCHASE_RETURN].some(
      (kind) => kind === option,
    );
    if (bill) await copyBillAs(option, bill, navigation, { keepsParty });
  };

  function edit() {
    if (!store.isCurrShopBill) return Toast.show(t('pleaseSwitchShopToControl'));
    if (store.deletedSPUIds.length) return tellDeletedGoods(t('purchaseTitle'));
    const readAnew = async () => {
      await store.updateBillItem();
      return store.bill;
    };
    navigation.navigate('PurchaseBillEditor', { type: 'edit', data: store.bill, readAnew });
  }

  /** They leave the stock of the shop that had got them. */
  function sendBack() {
    if (!store.isCurrShopBill) return Toast.show(t('pleaseSwitchShopToControl'));
    return copyAs(PURCHASE_RETURN);
  }

  function openChanges() {
    if (!store.isCurrShopBill) return Toast.show(t('pleaseSwitchShopToControl'));
    navigation.navigate('SaleBillModifyRecordScreen', { id: store.billId, model: 'pur_bill' });
  }

  function printTag() {
    const details: Record<string, number> = {};
    for (const line of store.bill?.details ?? []) {
      const key = [line.tenantSpuId, line.colorId, line.sizeId].join('_');
      if (line.num > 0) details[key] = (details[key] ?? 0) + line.num;
    }
    const styles = new Set(Object.keys(details).map((key) => key.split('_')[0]));
    navigation.navigate('PrintBarcodeScreen', { SPUID: [...styles].join(), details });
  }

  const print = () =>
    BillPrintSvc.printBill({
      billType: BillType.PURCHASE,
      printType: 'bill',
      id: store.billId,
      billSubType: BillSubType.PURCHASE,
    });

  async function share() {
    const { data } = await withLoading(() => store.shareBill());
    await shareLink(data);
  }

  function cancel() {
    const { main, payways } = store.bill ?? {};
    if (!main) return undefined;
    const { id: key, ver, billNo, compId, prepaid } = main;
    const bill = {
      key,
      ver,
      billNo,
      compId,
      prepaid,
      payways,
      isCurrShopDocuments: store.isCurrShopBill,
    };
    return cancelSavedBill(BillType.PURCHASE, bill, () => store.updateBillItem().catch(showError));
  }

  return {
    copyAs,
    footer: {
      [FooterOptionType.print]: print,
      [FooterOptionType.edit]: edit,
      [FooterOptionType.printTag]: printTag,
      [FooterOptionType.sendBack]: sendBack,
    } as Record<number, () => unknown>,
    menu: {
      [NaviOptionType.shareH5]: share,
      [NaviOptionType.copy]: () => copyAs(PURCHASE_BILL),
      [NaviOptionType.cancellation]: cancel,
      [NaviOptionType.modifyRecord]: openChanges,
      [NaviOptionType.print]: print,
      [NaviOptionType.copyAsTransfers]: () => copyAs(TRANSFERS_BILL),
    } as Record<number, () => unknown>,
  };
}
