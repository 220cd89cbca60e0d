import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { UserParamKeys } from '../core/parameters/UserParamKeys';
import { Features } from '../core/rights/Features';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { CustomerQuery } from '../db/CustomerQuery';
import { navigationRef } from '../navigation/navigationRef';
import { CustomerBillType } from './customerTypes';
import { PartyPageMode } from './PartyPageMode';
import { CustomerPayRecordsType } from './payRecords/CustomerPayRecordsType';
import { TargetType } from './TargetType';

type Id = number | string;

const usesNewPages = () => stores.commonStore.userParams[UserParamKeys.rofa_new_cust_front] === '1';

const PAY_RECORD = 'PayRecordsDetailScreen2';
const record = (billType: string) => ({ screen: PAY_RECORD, billType });

/** Where a bill of each business type is read. */
const BILL_PAGES: Record<number, { screen: string; billType?: string; isOrder?: true }> = {
  [CustomerBillType.sale1]: { screen: 'SaleBillDetailsV2Screen' },
  [CustomerBillType.sale2]: { screen: 'SaleBillDetailsV2Screen' },
  [CustomerBillType.saleReturn]: { screen: 'SaleBillDetailsV2Screen' },
  [CustomerBillType.purchase1]: { screen: 'PurchaseDetailsScreen' },
  [CustomerBillType.purchase2]: { screen: 'PurchaseDetailsScreen' },
  [CustomerBillType.purchaseReturn]: { screen: 'PurchaseDetailsScreen' },
  [CustomerBillType.saleOrder]: { screen: 'OrderDetailsScreen', isOrder: true },
  [CustomerBillType.purchaseOrder]: { screen: 'PurchaseOrderDetailsScreen', isOrder: true },
  [CustomerBillType.recharge]: record(CustomerPayRecordsType.recharge),
  [CustomerBillType.collectMoney]: record(CustomerPayRecordsType.collectMoney),
  [CustomerBillType.purchasePay]: record(CustomerPayRecordsType.payMoney),
};

interface Bill {
  billId: Id;
  shopId?: Id;
  bizType: number;
}

/** Opens a bill by its business type; one of another shop only for who may see those. */
export function jumpToSaleBillDetail({ billId, shopId, bizType }: Bill) {
  const { commonStore } = stores;
  // Ids come as numbers and as text.
  const isElsewhere = Boolean(shopId) && String(shopId) !== String(commonStore.shopId);
  if (isElsewhere && !commonStore.hasPermission(Features.other.checkMultiShopBill)) {
    Toast.show(t('noOtherShopBills'));
    return;
  }
  const page = BILL_PAGES[Number(bizType)];
  if (!page) return;
  const { screen, billType, isOrder } = page;
  const bill = isOrder ? { key: billId } : { billId, ...(billType && { billType }) };
  navigationRef.push(screen, bill);
}

interface NavigationState {
  routes: { name: string }[];
}

/** Opens a customer's page; says so where this shop doesn't know him. */
export async function jumpToConsumer(custId: Id, state?: NavigationState, allowEdit = false) {
  try {
    const customer = await CustomerQuery.getCustomerWithID(Number(custId));
    if (!customer) return Toast.show(t('noCusInfoInCurrentShop'));
  } catch (error) {
    return showError(error as Error);
  }
  if (usesNewPages()) {
    navigationRef.push('CustomerDetailsV2Screen', { custId, disableEdit: !allowEdit });
    return;
  }
  const isOpen = state?.routes.some(({ name }) => name === 'CustomerDetailsScreen') ?? true;
  navigationRef.push('CustomerDetailsScreen', {
    dwxxId: custId,
    targetType: TargetType.customer,
    dwxxSubType: PartyPageMode.detail,
    disabledEdit: isOpen && !allowEdit,
  });
}

/** Opens a supplier's page. What the shared lists show stays as it is. */
export function jumpToSupplier(dwxxId: Id, allowEdit = false) {
  navigationRef.push('CustomerDetailScreen', {
    dwxxId,
    targetType: TargetType.supplier,
    dwxxSubType: PartyPageMode.detail,
    disabledEdit: !allowEdit,
  });
}
