import { dateText, type Rec, records } from '../server/core/records/record';
import type { Kind } from '../server/core/records/recordFields';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
/** Has bought, has a family and is written to. */
const CUSTOMER = 8522;
const SUPPLIER = 2050;

/** The newest record of a kind in the demonstration shop. */
function newest<K extends Kind>(kind: K, fits: (record: Rec<K>) => unknown = () => true): Rec<K> {
  const found = records(kind, { flag: 1 }, BOSS).filter(fits);
  return found.sort((one, other) => other.id - one.id)[0] as Rec<K>;
}

/** With what pages are opened that show one of the shop's records, or let somebody choose. */
export function pageParams(): Record<string, object> {
  const customer = { custId: CUSTOMER };
  const goodsId = newest('dres_style', ({ servFlag, suppId }) => !servFlag && suppId).id;
  const sale = { billId: newest('sale', ({ compId }) => compId === CUSTOMER).id };
  const order = { key: newest('order').id, orderId: newest('order').id };
  const purchase = { billId: newest('purchase').id };
  const purchaseOrder = { key: newest('purchaseOrder').id, orderId: newest('purchaseOrder').id };
  const receipt = { billId: newest('receiptDone').billId };
  const album = { type: 'edit', id: newest('ticketAlbum').id };
  const coupon = { couponId: newest('coupon').id };
  const chain = { chainUniCode: newest('upstream').chainUniCode, chainName: '' };
  const merchant = { merchantId: newest('merchant').id };
  const paidRank = { svipRankId: newest('svip').id, compId: CUSTOMER };
  const sticker = { code: newest('touchSticker').code, type: 'wifi' };
  const secondKill = { id: newest('secondKill').id };
  const adjusted = newest('goodsAdjust', ({ propName }) => propName !== 'flag');
  const stopped = newest('goodsAdjust', ({ propName }) => propName === 'flag');
  const shop = { shopId: BOSS.shopId };
  const account = newest('account', ({ shopId }) => shopId === BOSS.shopId).id;
  return {
    AccountDetailScreen: { accountId: account },
    AccountRecordScreen: { accId: account, ...shop, name: '' },
    ActGoodsListScreen: { actId: newest('activity').id, spuIds: [] },
    AiGoodsDescriptionScreen: { spuIds: String(goodsId) },
    ApplyGoodsDetailsScreen: { id: newest('askBill').id },
    BalanceNoteScreen: { targetType: 'customer', dwxxData: { id: CUSTOMER } },
    BankWebsiteSelectionScreen: { bankKey: '1' },
    BatchPickGoodsScreen: { selectedSpuIds: [], conflictSpuIds: [] },
    BillPendingScreen: { billType: 'sale' },
    BillPrintBarCodeScreen: { billIds: String(purchase.billId) },
    BillPrintSettingScreen: { billType: 'sale', billName: '' },
    BuyRecordScreen: { billType: 'sale', compId: CUSTOMER, goodsItem: { tenantSpuId: goodsId } },
    CategoryParentsScreen: { classId: newest('dres_style_class', ({ level }) => level > 1).id },
    ChainAskGoodsDetailsScreen: { id: newest('chainAskBill').id },
    ChainBindUpstreamScreen: chain,
    ChainGoodsSyncDetailsScreen: { purBillId: purchase.billId },
    ChainSelectProviderScreen: { isWr: false },
    ChainSetDetailScreen: chain,
    ChainShopListScreen: chain,
    ChainTransfersDetailsScreen: { id: newest('chainTransfer').id, type: 2 },
    ChangeBindVipScreen: { ...customer, vipId: 0 },
    CheckPlanBillScreen: { billId: newest('checkBill').id },
    CheckSummaryScreen: { planId: newest('checkPlan').id },
    CollectionV2Screen: customer,
    ColorSizePickScreen: { mode: 'color', goodsId },
    CommonGoodsSelectionScreen: { selectedSpuIds: [] },
    CommonSelectCouponsScreen: { selected: [] },
    ConnectHeadquartersShopScreen: chain,
    CouponsCustAnalyzeScreen: coupon,
    CouponsDetails: coupon,
    CusomerTimesCardScreen: { compId: newest('timesCard').compId },
    CustomCrowdEditScreen: { id: newest('customerCrowd').id },
    CustomerAddressBookScreen: { compId: newest('receiverAddress').custId },
    CustomerBalanceDetailScreen: { dwxxId: CUSTOMER },
    CustomerChangeLogScreen: customer,
    CustomerCouponsScreen: customer,
    CustomerDetailScreen: { dwxxId: SUPPLIER, targetType: 'supplier', dwxxSubType: 'detail' },
    CustomerDetailsScreen: { dwxxId: CUSTOMER },
    CustomerDetailsV2Screen: customer,
    CustomerLabelAddCustomerScrenn: { labelId: newest('custLabel').id },
    CustomerOpeDetailScreen: { item: { type: 'birthday', title: '', detail: '' } },
    CustomerPayRecordsScreen: { dwxxId: CUSTOMER, targetType: 'customer' },
    CustomerPayScreen: { type: 'customerReceive', dwxxData: { id: CUSTOMER } },
    CustomerProfileForSaasScreen: customer,
    CustomerProfileScreen: customer,
    CustomerScoreScreen: customer,
    CustomerSelection: { type: 'customer' },
    DeliveryGoodsScreen: sale,
    EPaymentApplyScreen: merchant,
    EPaymentStepsScreen: merchant,
    EditCustomerLabelScreen: { id: newest('custLabel').id, labelName: '' },
    FamilyListScreen: customer,
    FollowUpListScreen: customer,
    GetGoodsTicketScreen: receipt,
    GoodBatchPriceAdjustDetailsScreen: { id: adjusted.id, propType: 'price' },
    GoodsAddScreenV2: { billType: 'sale' },
    GoodsBatchEnableAndDisableDetailScreen: { id: stopped.id, enableGoods: false },
    GoodsCodeTemplateEditScreen: { id: newest('codeTagTemplate').id },
    GoodsDetailsScreen: { type: 'check', goodsId },
    GoodsEditScreen: { type: 'edit', goodsId },
    GoodsMutilShopAnalysisScreen: { name: '', tenantSpuId: goodsId },
    GoodsStatisticalDetailsScreen: {
      type: 'sale',
      extInfo: { tenantSpuId: goodsId, default: {} },
    },
    GoodsStatisticalScreen: { goodsId },
    GoodsStockModifyScreen: { existTenantSpuId: goodsId },
    IncomeExpensesDetailsScreen: { catId: newest('expense').catId, inExpType: 2 },
    IncomeExpensesEditorScreen: { id: newest('expense', ({ form }) => form).id, inExpType: 2 },
    IssuanceRecordScreen: coupon,
    LogisDetailScreen: { billId: newest('parcel').billId },
    MallBillRelecanceSaleRecordScreen: { key: order.key },
    MerchantShopScreen: merchant,
    MutilShopInventoryScreen: { goodsItem: { spuID: goodsId, tenantSpuId: goodsId } },
    OneKeyDownloadDetailTicketDetailScreen: receipt,
    OperationRuleScreen: { type: 'marketSpu' },
    OrderDeliveryScreen: order,
    OrderDepositScreen: order,
    OrderDetailsScreen: order,
    PasterDetailScreen: sticker,
    PasterStatisticsScreen: sticker,
    PasterFuncEditScreen: sticker,
    PayRecordsDetailV3Screen: { billType: 'RECHARGE', billId: newest('recharge').id },
    PhotosDetailScreen: album,
    PhotosEditScreen: album,
    PrintBarcodeScreen: { SPUID: String(goodsId) },
    PurchaseDetailsScreen: purchase,
    PurchaseOrderDeliveryScreen: purchaseOrder,
    PurchaseOrderDetailsScreen: purchaseOrder,
    PurchaseOrderHistoryRecordScreen: purchaseOrder,
    RechargeV2Screen: customer,
    ReplenishmentSpuOrBackSpuScreen: { type: 'replenishmentSpu' },
    RequestAddChainShopScreen: chain,
    SVIPOpenScreen: paidRank,
    SVIPRankDetailsScreen: paidRank,
    SVIPRankOpenRecordDetailScreen: { orderId: newest('svipBill').id },
    SaleBillDetailsV2Screen: sale,
    SaleBillModifyRecordScreen: { id: sale.billId },
    SecondKillDetailsScreen: secondKill,
    SecondKillEditScreen: secondKill,
    SellerDailyReportDetailScreen: { proDate: dateText(), staffId: 103 },
    SendCoupsScreen: { ...customer, chooseType: 2 },
    SerGoodsEditScreen: { goodsId: newest('dres_style', ({ servFlag }) => servFlag).id },
    ShareFRScreen: { id: newest('activity').id },
    ShopDetailScreen: shop,
    ShopSelectionScreen: { ids: [] },
    SmartTagCustomerScreen: { tenantSpuId: goodsId },
    StaffAttendanceListScreen: shop,
    StaffAttendanceStatisticsScreen: { id: newest('attendee').id, name: '' },
    TimesCardOpenScreen: { compId: CUSTOMER },
    TimesCardOpenDetailScreen: { billId: newest('timesCard').id },
    TouchStickerDetails: sticker,
    TouchStickerEdit: sticker,
    TouchStickerSort: sticker,
    TouchStickerStat: sticker,
    TransfersDetailsScreen: { id: newest('transfer').id },
    VerifyBillListScreen: { compId: CUSTOMER },
    VerifyBillRecordScreen: { ...sale, compId: CUSTOMER },
    VerifyCouponsScreen: { used: [] },
    WithDrawDetailScreen: { id: newest('withdrawal').id },
    WrUpstreamDetailScreen: chain,
  };
}
