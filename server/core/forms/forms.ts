// Made by scripts/checkForms.ts from server/contract/methods.jsonl.
import type { Fields, Open } from './form';

/**
 * Ties each method name to the shape of its form: indexing it with 'vx-act-disable' gives an
 * object with an optional id. Values are any and names are optional, so the compiler checks names
 * and nesting, while the code that reads a form must still deal with a missing field or a value of
 * the wrong kind. An entry built from Fields alone lets only the listed names be read. Adding Open
 * lets further names through as any, while listed ones keep their declared shape. An entry that is
 * just Open lists no names. The interface is erased on compiling, so it checks nothing at run
 * time.
 */
export interface Forms {
  'vx-acct-get-balanceAndScore': Fields<
    'shopId' | 'traderKind' | 'traderCap' | 'traderId' | 'finIoId' | 'showGiftBalance'
  >;
  'vx-act-billedCashPlan-apply': Fields<
    | 'isPend'
    | 'giveCoupons'
    | 'giveBilledCash'
    | 'billedCashAmount'
    | 'backExpireDaysAffirm'
    | 'useGiftPay'
  > & {
    /**
     * The Open at the end lets the application send more than the fourteen names listed, and those
     * extra ones read as any. The price is that a misspelt name also compiles: main.shopid is
     * accepted and simply gives undefined when the sender wrote shopId. Check spelling against
     * this list by eye when adding code that reads main.
     */
    main?: Fields<
      | 'id'
      | 'billNo'
      | 'compId'
      | 'ownerId'
      | 'shopId'
      | 'srcType'
      | 'proDate'
      | 'expectDate'
      | 'rem'
      | 'hashKey'
      | 'totalMoney'
      | 'totalNum'
      | 'usedScore'
      | 'notProduceScore'
    > &
      Open;
    /**
     * The parentheses matter: without them the brackets would bind to the vxCaption part alone,
     * and the type would be one object crossed with an array. A line is closed apart from
     * vxCaption, whose content is free, so reading an unlisted name from a line does not compile.
     * It carries tenantSpuId, colorId and sizeId, so a line can be handed to code that expects a
     * NamedSku. The same twenty names stand in the details of vx-rofa-saveBill, where lines are
     * also Open.
     */
    details?: (Fields<
      | 'tenantSpuId'
      | 'colorId'
      | 'sizeId'
      | 'num'
      | 'price'
      | 'realPrice'
      | 'money'
      | 'rem'
      | 'providerName'
      | 'unit'
      | 'repFlag'
      | 'spuCode'
      | 'relBillDetId'
      | 'typeId'
      | 'orderNum'
      | 'orderDeliverNum'
      | 'currDeliverNum'
      | 'unDeliveryNum'
      | 'stockNum'
      | 'shopSpuFlag'
    > & { vxCaption?: Open })[];
    /**
     * Entries are closed, unlike main and fin beside them, so a new payment field has to be listed
     * before code can read it. The twelve names are those of payways in vx-rofa-saveBill, but that
     * form adds a vxCaption to each entry and this one does not. A shared reader therefore must
     * not count on vxCaption. A form without payways gives undefined, not an empty array, so loops
     * need a fallback.
     */
    payways?: Fields<
      | 'id'
      | 'typeId'
      | 'accountId'
      | 'money'
      | 'payFlag'
      | 'tallyType'
      | 'name'
      | 'title'
      | 'value'
      | 'editable'
      | 'type'
      | 'payMode'
    >[];
    /**
     * Only the two verify names are spelled out, and the rest comes through Open. For example,
     * balance is listed in the fin of vx-rofa-saveBill but not here: fin.balance still compiles,
     * as any, yet the declaration gives no sign that this form carries it.
     */
    fin?: Fields<'verifyBillIds' | 'verifyMoney'> & Open;
    /**
     * These entries are named by matId and hold neither tenantSpuId, colorId nor sizeId. They
     * share no name with NamedSku, so the compiler refuses an entry where a NamedSku is expected.
     * Code that walks details and specials together has to treat the two kinds apart, with num,
     * price and money as their common ground.
     */
    specials?: Fields<'matId' | 'num' | 'price' | 'money'>[];
  } & Open;
  'vx-act-disable': Fields<'id'>;
  'vx-act-findConflictSpus': Fields<'startDate' | 'endDate' | 'shopIds' | 'actId'>;
  'vx-act-fullCountPrice-list': Fields<
    'pageNo' | 'pageSize' | 'wrapper' | 'groupFlag' | 'incDetails' | 'searchToken'
  >;
  'vx-act-fullCountPrice-save': Fields<
    | 'fromOperation'
    | 'id'
    | 'shopIds'
    | 'actName'
    | 'startDate'
    | 'endDate'
    | 'spuRange'
    | 'spuInclude'
    | 'price'
    | 'num'
  > & {
    /**
     * Conditions lie two levels down, and either level may be missing, so read them as
     * spuRangeParam?.spuQryParam?.classId. The outer object knows no name but spuQryParam: asking
     * it for classId directly does not compile, while the inner one is Open and accepts any
     * condition. The spuRange value is a separate field at the top of the form, and the type ties
     * neither to the other.
     */
    spuRangeParam?: { spuQryParam?: Open };
    /**
     * A row has both spuId and id, and the type does not make them interchangeable, so decide
     * which one is meant before matching rows against goods. Rows are Open, which means a whole
     * record taken from a goods list fits here with its other fields, and those fields remain on
     * the object at run time.
     */
    spuList?: (Fields<'spuId' | 'spuName' | 'id'> & Open)[];
    /**
     * The shape of execVal changes from one vx-act method to the next. Here it has execType, and
     * each execOther entry has num and value: with execOther set to [{ num: 3, value: 99 }],
     * execVal?.execOther?.[0]?.value gives 99. Those two names are the only ones that the
     * execOther entries of all four forms with an execVal share, so a common helper should rely on
     * nothing else.
     */
    execVal?: Fields<'execType'> & { execOther?: Fields<'num' | 'value'>[] };
  } & Open;
  'vx-act-fullExempt-get': Fields<'id' | 'incSpus'>;
  'vx-act-fullExempt-list': Fields<
    'pageNo' | 'pageSize' | 'wrapper' | 'groupFlag' | 'incDetails' | 'searchToken'
  >;
  'vx-act-fullExempt-save': Fields<
    | 'fromOperation'
    | 'id'
    | 'shopId'
    | 'shopIds'
    | 'actName'
    | 'startDate'
    | 'endDate'
    | 'spuRange'
    | 'spuInclude'
  > & {
    /**
     * The nesting matches that in vx-act-fullCountPrice-save and vx-act-saveFull, so one reader
     * can serve all three forms. If the shape changes in one of them, such a reader has to be
     * checked against the other two as well.
     */
    spuRangeParam?: { spuQryParam?: Open };
    /**
     * As in vx-act-fullCountPrice-save, rows may carry more than the three names. In
     * vx-act-saveFull the rows are closed, so code moved from here to there stops compiling as
     * soon as it reads any other name from a row.
     */
    spuList?: (Fields<'spuId' | 'spuName' | 'id'> & Open)[];
    /**
     * There is no execType here, unlike in vx-act-fullCountPrice-save and vx-act-saveFull. The
     * Open on the whole form does not reach into execVal, so reading execVal.execType is a compile
     * error and shared code cannot branch on it. buyNum and giveNum stand directly in execVal,
     * beside the list of num and value pairs, and the type lets a form fill either, both or
     * neither.
     */
    execVal?: Fields<'autoExecDouble' | 'buyNum' | 'giveNum'> & {
      execOther?: Fields<'num' | 'value'>[];
    };
  } & Open;
  'vx-act-getById': Fields<'id' | 'incSpus'>;
  'vx-act-list': Fields<
    'pageNo' | 'pageSize' | 'wrapper' | 'groupFlag' | 'searchToken' | 'incDetails'
  >;
  'vx-act-recharge-addAndStopOther': Fields<'roundMode'> & {
    /**
     * Each step may carry a score next to its num and value, which the other execOther lists do
     * not have. This form has no Open, so roundMode and execVal are the only names that can be
     * read at the top. roundMode belongs to the form and not to execVal, hence it is one setting
     * for all the steps.
     */
    execVal?: Fields<'execType'> & { execOther?: Fields<'num' | 'value' | 'score'>[] };
  };
  'vx-act-recharge-getActive': Fields<'shopId'>;
  'vx-act-saveFull': Fields<
    | 'fromOperation'
    | 'id'
    | 'shopId'
    | 'shopIds'
    | 'actName'
    | 'startDate'
    | 'endDate'
    | 'spuRange'
    | 'spuInclude'
    | 'ruleType'
    | 'groupValueLimit'
  > & {
    /**
     * A present but empty spuRangeParam is valid too, and it is not the same as a missing one: in
     * both cases spuQryParam reads as undefined, but only the first passes a truthiness test on
     * spuRangeParam. Test the inner object when it matters whether conditions were given.
     */
    spuRangeParam?: { spuQryParam?: Open };
    /**
     * Rows are limited to three names here, while the two neighbouring save forms leave them Open.
     * The limit exists for the compiler alone: a row built elsewhere with further fields can still
     * be assigned to this type, and those fields travel along unseen. Pick the wanted names one by
     * one if a row is stored or passed on.
     */
    spuList?: Fields<'spuId' | 'spuName' | 'id'>[];
    /**
     * This is the widest execVal of the four: execNum appears only here, and so does the key in
     * each execOther entry. ruleType and groupValueLimit are not part of it but stand at the top
     * of the form, so a function that needs them has to be given the form and not just execVal. An
     * entry without a key is still valid by type, so a lookup by key must allow for undefined.
     */
    execVal?: Fields<'execType' | 'execNum' | 'autoExecDouble'> & {
      execOther?: Fields<'num' | 'value' | 'key'>[];
    };
  } & Open;
  'vx-act-timeLimitDiscountAct-list': Fields<'incDetails' | 'groupFlag' | 'pageSize'>;
  'vx-amkt-acct-receiveSmsShop': Fields<'mktToken'>;
  'vx-amkt-commitCardToWX': Fields<'mktToken' | 'sessionId' | 'cardId'>;
  'vx-amkt-createCustomer': Fields<'cardNo'>;
  'vx-amkt-editCardTemplate': Fields<'mktToken' | 'sessionId' | 'multiCard'>;
  'vx-amkt-editLabelCustomers': Fields<'labelId' | 'addCustIds' | 'rmCustIds'>;
  'vx-amkt-fetchCardTemplate': Fields<
    'mktToken' | 'sessionId' | 'wrapper' | 'incDefault' | 'cardId'
  >;
  'vx-amkt-fetchCustomer': Fields<'cardNo'>;
  'vx-amkt-fetchDefaultCardTemplate': Fields<'mktToken' | 'sessionId' | 'cardId'>;
  'vx-amkt-fetchUnbindCustomer': Fields<
    'mktToken' | 'sessionId' | 'bindFlag' | 'sellerShopId' | 'cardId'
  >;
  'vx-amkt-fetchVIPCardShareURL': Fields<'mktToken' | 'sessionId' | 'shopId' | 'cardId'>;
  'vx-amkt-findAllQuickMpAppItem': Open;
  'vx-amkt-findByLabelId': Fields<
    'pageNo' | 'pageSize' | 'searchToken' | 'labelId' | 'orderBy' | 'orderByDesc'
  >;
  'vx-amkt-getIntegralAddress': Open;
  'vx-amkt-getIsAloneDeploy': Open;
  'vx-amkt-getToken': Open;
  'vx-amkt-getVipIntegraOpenFlag': Open;
  'vx-amkt-ifOpenBirthMsg': Open;
  'vx-amkt-listLabelByCustId': Fields<'pageNo' | 'pageSize' | 'custId'>;
  'vx-amkt-loadCardList': Fields<'mktToken' | 'wrapper' | 'pageSize'>;
  'vx-amkt-loadVipCardConnWxRelList': Fields<'mktToken' | 'sessionId'>;
  'vx-amkt-loadVipCardSate': Open;
  'vx-amkt-loadVipShopUrl': Open;
  'vx-amkt-logis-cancelOrder': Open;
  'vx-amkt-logis-createOrder': Fields<
    | 'id'
    | 'providerId'
    | 'providerName'
    | 'senderName'
    | 'senderMobile'
    | 'senderPhone'
    | 'senderProvince'
    | 'senderCity'
    | 'senderArea'
    | 'senderAddress'
    | 'receiverName'
    | 'receiverMobile'
    | 'receiverPhone'
    | 'receiverProvince'
    | 'receiverCity'
    | 'receiverArea'
    | 'receiverAddress'
    | 'productName'
    | 'quantity'
    | 'weight'
  >;
  'vx-amkt-logis-getMyListForHost': Open;
  'vx-amkt-logis-parseAddress': Fields<'address'>;
  'vx-amkt-openAmkt': Open;
  'vx-amkt-saveVipCardParams': Fields<
    | 'wrapper'
    | 'rofa_vip_card_hide_bill_pics'
    | 'rofa_vip_send_recharge_msg'
    | 'rofa_vip_send_sales_bill_msg'
  >;
  'vx-amkt-shopSms-billRemind': Fields<'mktToken'>;
  'vx-bi-cust-impression-combDataForSaas': Fields<'compId' | 'shopId'>;
  'vx-config-checkHasPassword': Open;
  'vx-config-cs-getChannel': Fields<'sessionId'>;
  'vx-config-currency-get': Open;
  'vx-config-currency-list': Open;
  'vx-config-currency-save': Fields<'abbr'>;
  'vx-config-disable-dict': Fields<'id'>;
  'vx-config-enable-dict': Fields<'id'>;
  'vx-config-func-shortcut-findByOwnerShortcuts': Fields<'productType'>;
  'vx-config-func-shortcut-findByProduct': Open;
  'vx-config-func-shortcut-updateOwnerShortcut': Fields<'productType' | 'shortcutIds'>;
  'vx-config-getMerchantShopList': Fields<'subMerchantId'>;
  'vx-config-getSalesEndDateCount': Open;
  'vx-config-list-dict': Fields<'pageNo' | 'pageSize' | 'typeId' | 'unitId' | 'flag'>;
  'vx-config-loadVipRulesColor': Open;
  'vx-config-logiscompany-list': Fields<'pageNo' | 'pageSize'>;
  'vx-config-param-getParamVal': Fields<'ownerKind' | 'domainKind' | 'code' | 'ownerId'>;
  'vx-config-param-getParamVals': Fields<
    'ownerKind' | 'domainKind' | 'codes' | 'ownerId' | 'unitId'
  >;
  'vx-config-region-export': Fields<'regionVer'>;
  'vx-config-save-dict': Fields<
    | 'id'
    | 'unitId'
    | 'typeId'
    | 'codeName'
    | 'codeValue'
    | 'flag'
    | 'rem'
    | 'props'
    | 'showOrder'
    | 'parentCode'
    | 'bizCode'
    | 'rootId'
    | 'classId'
    | 'isDefault'
  > &
    Open;
  'vx-config-saveMerchantUseShop': Fields<'subMerchantId' | 'shopIds'>;
  'vx-config-saveSystemParam': Fields<'ownerKind'> & {
    /**
     * ownerKind is given once for the whole form, while ownerId, domainKind and code are given per
     * entry. One call can thus name several owners, but they share one kind: entries with ownerId
     * 1 and 2 both fall under the single ownerKind. vx-config-param-getParamVal takes the same
     * four names flat, so each entry here has to be joined with the outer ownerKind to name the
     * same thing.
     */
    data?: Fields<'code' | 'val' | 'domainKind' | 'ownerId'>[];
  };
  'vx-config-spuStdClass-tree': Open;
  'vx-config-syncGeneralFuncs': Fields<'roleId'>;
  'vx-config-syncImageServerUrl': Open;
  'vx-config-syncUserFuncs': Fields<'productType' | 'termCap'>;
  'vx-config-sysDictTree': Fields<'hierId'>;
  'vx-config-ugr-tenant-checkOnlinePayChannel': Open;
  'vx-config-ugr-tenant-device-getServerURLByDevice': Open;
  'vx-config-ugr-tenant-device-getServerURLByFlashToken': Fields<
    'flashToken' | 'bdomainCode' | 'productType'
  >;
  'vx-config-ugr-unit-findDeviceUnit': Fields<'bdomainCode' | 'deviceNo'>;
  'vx-config-ugr-unit-transUpdateIndustry': Fields<'industryId'>;
  'vx-dres-adjustInv': Fields<'invId' | 'billDetails'>;
  'vx-dres-autoStop-get': Open;
  'vx-dres-autoStop-save': Fields<'flag' | 'marketDay' | 'stockZeroDay'>;
  'vx-dres-barcode-checkRepeatBatch': { list?: Fields<'barcode'>[] };
  'vx-dres-barcode-checkUq': Fields<'barcode'>;
  'vx-dres-branchSpu-batchUpdateProp': Open;
  'vx-dres-branchSpu-updatePropByWhere': Fields<'propName' | 'val'> & {
    /**
     * Goods can be named in two ways: by the ids in tenantSpuIds or by the conditions in
     * spuQryParam. The type permits both, one or neither, so it does not settle which of them
     * counts when both are present. The same shape is used by vx-dres-spu-deleteInBatch,
     * vx-dres-spu-disableByWhere and vx-dres-spu-enableByWhere, which lets one helper turn a range
     * into goods for all four.
     */
    spuRange?: Fields<'tenantSpuIds'> & { spuQryParam?: Open };
  };
  'vx-dres-checkWhetherChainSpu': Fields<'id'>;
  'vx-dres-class-disable': Fields<'id'>;
  'vx-dres-class-enable': Fields<'id'>;
  'vx-dres-class-getById': Fields<'id' | 'wrapper'>;
  'vx-dres-class-save': Fields<'name' | 'parentId' | 'rem' | 'id' | 'flag'> & {
    /**
     * This is the one free-form part of an otherwise closed form: the class itself has five known
     * names, while the content of calcPriceConfig is left to whoever reads it. A missing config
     * reads as undefined and an empty one as an object without names, so a reader can tell a form
     * that leaves the config out from one that sends it empty.
     */
    calcPriceConfig?: Open;
  };
  'vx-dres-copyStdClass': Open;
  'vx-dres-exportVerifyGoods': Fields<'billId' | 'billNo' | 'billType'>;
  'vx-dres-fetchGoodBuyRecords': Fields<
    'pageNo' | 'pageSize' | 'wrapper' | 'compId' | 'tenantSpuId' | 'shopId'
  >;
  'vx-dres-fetchGoodPurchageRecords': Fields<
    'pageNo' | 'pageSize' | 'wrapper' | 'compId' | 'tenantSpuId' | 'shopId'
  >;
  'vx-dres-fetchGoodRepFlag': Fields<'compId' | 'isPend' | 'bizType' | 'details' | 'billId'>;
  'vx-dres-fetchGoodsDetails': Fields<'id' | 'shopId'>;
  'vx-dres-fetchPurchageGoodBuyCount': Fields<'compId' | 'tenantSpuIds' | 'shopId'>;
  'vx-dres-fetchPurchageGoodBuyDetails': Fields<
    'billId' | 'billNo' | 'shopId' | 'tenantSpuId' | 'wrapper'
  >;
  'vx-dres-fetchRuleSetConfig': Open;
  'vx-dres-fetchSalesGoodBuyCount': Fields<'compId' | 'tenantSpuIds' | 'shopId'>;
  'vx-dres-fetchSalesGoodBuyDetails': Fields<
    'wrapper' | 'billNo' | 'shopId' | 'tenantSpuId' | 'groupBy'
  >;
  'vx-dres-fetchSimpleRuleSetConfig': Open;
  'vx-dres-findShopsWithoutSpu': Fields<'spuGroup' | 'tenantSpuId'>;
  'vx-dres-findShopsWithoutSpuBatch': Fields<'spuGroup' | 'tenantSpuIds'>;
  'vx-dres-getAiDescribe': Fields<'spuIds'>;
  'vx-dres-getPreviewSpu': Fields<'id' | 'sessionId' | 'newFlag'>;
  'vx-dres-getVerifyGoods': Fields<'billId' | 'billType'>;
  'vx-dres-goodsPriceBatchModifyDetails': Fields<
    'id' | 'wrapper' | 'pageNo' | 'pageSize' | 'shopId' | 'searchToken'
  >;
  'vx-dres-goodsPropAdjustBatchModifyDetails': Fields<
    'propName' | 'id' | 'pageNo' | 'pageSize' | 'wrapper'
  >;
  'vx-dres-goodsStockModifyRecord': Fields<
    'pageNo' | 'pageSize' | 'wrapper' | 'orderBy' | 'existTenantSpuId'
  >;
  'vx-dres-loadGoodsStatisticalCust': Fields<
    | 'wrapper'
    | 'pageNo'
    | 'pageSize'
    | 'tenantSpuId'
    | 'shopId'
    | 'proDateGte'
    | 'proDateLte'
    | 'orderBy'
  >;
  'vx-dres-loadGoodsStatisticalCustDetails': Fields<
    | 'wrapper'
    | 'pageNo'
    | 'pageSize'
    | 'tenantSpuId'
    | 'shopId'
    | 'proDateGte'
    | 'proDateLte'
    | 'compId'
  >;
  'vx-dres-loadGoodsStatisticalInvFlow': Fields<
    'wrapper' | 'pageNo' | 'pageSize' | 'tenantSpuId' | 'shopId' | 'proDateGte' | 'proDateLte'
  >;
  'vx-dres-loadGoodsStatisticalMove': Fields<
    'wrapper' | 'tenantSpuId' | 'shopId' | 'proDateGte' | 'proDateLte'
  >;
  'vx-dres-loadGoodsStatisticalMoveInDetails': Fields<
    'wrapper' | 'pageNo' | 'pageSize' | 'tenantSpuId' | 'shopId' | 'proDateGte' | 'proDateLte'
  >;
  'vx-dres-loadGoodsStatisticalMoveOutDetails': Fields<
    'wrapper' | 'pageNo' | 'pageSize' | 'tenantSpuId' | 'shopId' | 'proDateGte' | 'proDateLte'
  >;
  'vx-dres-loadGoodsStatisticalProfit': Fields<
    'wrapper' | 'pageNo' | 'pageSize' | 'tenantSpuId' | 'shopId' | 'proDateGte' | 'proDateLte'
  >;
  'vx-dres-loadGoodsStatisticalPurBackDetail': Fields<
    'wrapper' | 'pageNo' | 'pageSize' | 'tenantSpuId' | 'shopId' | 'proDateGte' | 'proDateLte'
  >;
  'vx-dres-loadGoodsStatisticalPurDetail': Fields<
    'wrapper' | 'pageNo' | 'pageSize' | 'tenantSpuId' | 'shopId' | 'proDateGte' | 'proDateLte'
  >;
  'vx-dres-loadGoodsStatisticalSaleBackDetail': Fields<
    'wrapper' | 'pageNo' | 'pageSize' | 'tenantSpuId' | 'shopId' | 'proDateGte' | 'proDateLte'
  >;
  'vx-dres-loadGoodsStatisticalSaleDetail': Fields<
    'wrapper' | 'pageNo' | 'pageSize' | 'tenantSpuId' | 'shopId' | 'proDateGte' | 'proDateLte'
  >;
  'vx-dres-loadGoodsStatisticalSum': Fields<'tenantSpuId' | 'shopId' | 'proDateGte' | 'proDateLte'>;
  'vx-dres-loadSpuGroups': Open;
  'vx-dres-queryClassTree': Fields<'wrapper' | 'includeSubs' | 'flag' | 'orderBy'>;
  'vx-dres-saveRuleSetConfig': Fields<'rule' | 'styleUseBarcode' | 'unitId'>;
  'vx-dres-saveUIConfig': Fields<
    'menuId' | 'viewType' | 'userId' | 'defineType' | 'appType' | 'id' | 'tds'
  >;
  'vx-dres-speicalSpu-getByCode': Fields<'code'>;
  'vx-dres-speicalSpu-save': Fields<'scoreCount'> & Open;
  'vx-dres-spu-adjustPriceInBatch-list2': Open;
  'vx-dres-spu-adjustPriceInBatch-revoke': Open;
  'vx-dres-spu-adjustPriceInBatch-save': Open;
  'vx-dres-spu-adjustPriceInBatch-saveByWhere': Open;
  'vx-dres-spu-autoCalcPrices': Fields<
    'suppId' | 'purPrice' | 'brandId' | 'tagPrice' | 'classId' | 'stdprice1'
  >;
  'vx-dres-spu-checkUqInBatch': { list?: Fields<'checkType' | 'checkToken'>[] };
  'vx-dres-spu-createBatch': Open;
  'vx-dres-spu-deleteInBatch': { spuRange?: Fields<'tenantSpuIds'> & { spuQryParam?: Open } };
  'vx-dres-spu-disableByWhere': { spuRange?: Fields<'tenantSpuIds'> & { spuQryParam?: Open } };
  'vx-dres-spu-enable': Fields<'ids' | 'shopId'>;
  'vx-dres-spu-enableByWhere': { spuRange?: Fields<'tenantSpuIds'> & { spuQryParam?: Open } };
  'vx-dres-spu-getBeanByCode': Fields<'code'>;
  'vx-dres-spu-list': Fields<
    | 'needStockNum'
    | 'pageNo'
    | 'pageSize'
    | 'id'
    | 'tenantSpuIds'
    | 'wrapper'
    | 'searchCount'
    | 'searchSum'
    | 'searchToken'
    | 'classId'
    | 'classIds'
    | 'flag'
    | 'flags'
    | 'shopId'
    | 'brandId'
    | 'suppId'
    | 'season'
    | 'marketDateStart'
    | 'marketDateEnd'
    | 'hiddenZeroStockNum'
    | 'isMallSpu'
    | 'proDateGte'
    | 'proDateLte'
    | 'hasPic'
    | 'sizeIds'
    | 'colorIds'
    | 'special'
    | 'discountGte'
    | 'discountLte'
    | 'stdpriceGte'
    | 'stdpriceLte'
    | 'saleEndDateLte'
    | 'showWarning'
    | 'ownerShopId'
    | 'servFlag'
    | 'osmFlag'
    | 'servClass'
    | 'stockNum'
    | 'stockNumGt'
    | 'ignoreChainSpu'
  >;
  'vx-dres-spu-listInSeasonalInv': Fields<
    | 'needStockNum'
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'id'
    | 'tenantSpuIds'
    | 'searchCount'
    | 'searchSum'
    | 'searchToken'
    | 'classId'
    | 'classIds'
    | 'brandId'
    | 'suppId'
    | 'season'
    | 'marketDateStart'
    | 'marketDateEnd'
    | 'isMallSpu'
    | 'proDateGte'
    | 'proDateLte'
  >;
  'vx-dres-spu-previewGbCode': Fields<'gbCode'>;
  'vx-dres-spu-previewSpuFromGbCode': Open;
  'vx-dres-spu-propAdjust-list': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'flag'
    | 'orderBy'
    | 'wrapper'
    | 'propName'
    | 'propNames'
    | 'createdBy'
    | 'createdDateStart'
    | 'createdDateEnd'
  >;
  'vx-dres-spu-propAdjust-revoke': Fields<'propName' | 'id'>;
  'vx-dres-spu-restoreInBatch': Fields<'tenantSpuIds'>;
  'vx-dres-spu-restoreInBatchSync': Fields<'tenantSpuIds'>;
  'vx-dres-sycnGoodsToMall': Fields<'ids'>;
  'vx-fin-acct-disable': Fields<'id'>;
  'vx-fin-acct-enable': Fields<'id'>;
  'vx-fin-acct-finAcctComp-getGiftMoneyPayMode': Open;
  'vx-fin-acct-finAcctComp-getRechargePayMode': Open;
  'vx-fin-acct-finAcctComp-saveGiftMoneyPayMode': Fields<
    'opened' | 'payMode' | 'payValue' | 'giftPayMoneyRoundMode'
  >;
  'vx-fin-acct-finAcctComp-saveRechargePayMode': Fields<
    | 'payMode'
    | 'giftPayMode'
    | 'giftPayValue'
    | 'giftPayMoneyRoundMode'
    | 'storeValuePayMode'
    | 'storeValuePayValue'
    | 'storeValuePayMoneyRoundMode'
    | 'payPriority'
  >;
  'vx-fin-acct-flow-list-report': Open;
  'vx-fin-acct-list-by-tenantReal': Fields<
    'wrapper' | 'pageSize' | 'orderBy' | 'traderCap' | 'shopId' | 'flag' | 'id'
  >;
  'vx-fin-acct-list-report': Open;
  'vx-fin-acct-update-default': Fields<'id' | 'defaultFlag'>;
  'vx-fin-acct-updateShowOrder': Fields<'wrapper'> & { list?: Open[] };
  'vx-fin-simple-acct-save': Fields<
    | 'name'
    | 'chanId'
    | 'acctType'
    | 'balMoney'
    | 'rem'
    | 'printFlag'
    | 'bankingName'
    | 'acctNo'
    | 'payCap'
    | 'defaultFlag'
    | 'id'
    | 'flag'
    | 'shopId'
    | 'onlineFlag'
    | 'showOrder'
  > & { vxCaption?: Fields<'acctType' | 'chanId'> } & Open;
  'vx-func-codes': Fields<'productBits' | 'productType' | 'termCap' | 'includeSubs'>;
  'vx-gateway-getTimeStamp': Open;
  'vx-gateway-security-getAuthKey': Fields<'pubKeyType' | 'authcode' | 'token' | 'pubKeyVer'>;
  'vx-inv-askBill-delete': Open;
  'vx-inv-askBill-getBillDetail': Open;
  'vx-inv-askBill-listBill': Open;
  'vx-inv-askBill-saveBill': Fields<'id' | 'targetShopId' | 'rem' | 'totalNum' | 'deliver'> & {
    /**
     * The lines are called billDetails here, but details in vx-inv-chain-move-ask-bill-save, and
     * that form names goods by spuId where this one uses tenantSpuId. rem occurs twice, once for
     * the bill and once per line, so take care which object it is read from. Nothing ties totalNum
     * to the lines: a form with lines of num 2 and 3 and a totalNum of 6 has a valid type.
     */
    billDetails?: Fields<'tenantSpuId' | 'colorId' | 'sizeId' | 'num' | 'rem'>[];
  };
  'vx-inv-askBill-sumBySkuAndShop': Open;
  'vx-inv-chain-move-ask-bill-convertToChainMoveBill': Fields<'id' | 'ver' | 'chainUnitId'> & {
    /**
     * Lines name goods by spuId, not tenantSpuId, so passing a line as a NamedSku compiles thanks
     * to colorId and sizeId, yet its tenantSpuId will be undefined. Quantity and remark are called
     * actualMoveNum and actualRem, whereas the lines of vx-inv-chain-move-ask-bill-save call them
     * num and rem. Lines copied from that form have to be renamed first, since the old names
     * cannot be read here.
     */
    details?: Fields<'spuId' | 'colorId' | 'sizeId' | 'actualMoveNum' | 'actualRem'>[];
  };
  'vx-inv-chain-move-ask-bill-detail': Fields<'id' | 'chainUnitId' | 'type'>;
  'vx-inv-chain-move-ask-bill-invalid': Fields<'billId' | 'chainUnitId'>;
  'vx-inv-chain-move-ask-bill-list': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'type'
    | 'id'
    | 'proDateGte'
    | 'proDateLte'
    | 'searchToken'
    | 'orderBy'
    | 'askFlags'
    | 'flag'
    | 'shopId'
    | 'otherShopId'
    | 'deliver'
    | 'receiver'
  >;
  'vx-inv-chain-move-ask-bill-save': Fields<
    | 'shopId'
    | 'targetShopId'
    | 'chainUnitId'
    | 'proDate'
    | 'totalNum'
    | 'rem'
    | 'hashKey'
    | 'source'
    | 'ownerId'
    | 'id'
  > & { details?: Fields<'spuId' | 'colorId' | 'sizeId' | 'num' | 'rem'>[] };
  'vx-inv-chain-move-ask-cancel': Fields<'id'>;
  'vx-inv-chain-move-bill-confirm': Fields<'id'>;
  'vx-inv-chain-move-bill-detail': Fields<'id'>;
  'vx-inv-chain-move-bill-edit': Fields<
    | 'unitId'
    | 'shopId'
    | 'otherShopId'
    | 'bizDate'
    | 'deliver'
    | 'rem'
    | 'hashKey'
    | 'totalNum'
    | 'totalMoney'
    | 'id'
    | 'billNo'
    | 'outShopName'
    | 'inShopName'
    | 'ownerName'
    | 'flag'
    | 'inOutFlag'
    | 'moveType'
  > & {
    /**
     * A line may name its goods by tenantSpuId and by spuId at once, so code must choose one and
     * stay with it. The quantity is commitNum, not num: because lines are Open, line.num compiles
     * as well and gives undefined unless the sender added it. unitId and rem occur on the bill as
     * well as on the line. vxDocCaptions is itself closed and knows only docId, whatever the line
     * around it allows.
     */
    details?: (Fields<
      | 'unitId'
      | 'tenantSpuId'
      | 'colorId'
      | 'sizeId'
      | 'commitNum'
      | 'price'
      | 'realPrice'
      | 'money'
      | 'rem'
      | 'dresCode'
      | 'spuCode'
      | 'dresName'
      | 'spuName'
      | 'spuId'
      | 'shopSpuFlag'
    > & { vxDocCaptions?: Fields<'docId'> } & Open)[];
  } & Open;
  'vx-inv-chain-move-bill-list': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'inOutType'
    | 'id'
    | 'bizDateGte'
    | 'bizDateLte'
    | 'searchToken'
    | 'orderBy'
    | 'flag'
    | 'inOutFlag'
    | 'shopId'
    | 'chainShopId'
    | 'otherShopId'
    | 'deliver'
    | 'receiver'
  >;
  'vx-inv-chain-move-bill-revoke': Fields<'id'>;
  'vx-inv-chain-move-out-bill-save': Fields<
    | 'unitId'
    | 'shopId'
    | 'otherShopId'
    | 'bizDate'
    | 'deliver'
    | 'rem'
    | 'hashKey'
    | 'totalNum'
    | 'totalMoney'
    | 'chainUnitId'
  > & {
    /**
     * All nine names also occur in the details of vx-inv-chain-move-bill-edit, but here the list
     * is called billDetails and its lines are closed. Code that serves both forms can share the
     * handling of a line, though not the way it reaches the list. Names of goods such as spuName,
     * which the edit form lists, cannot be read from these lines.
     */
    billDetails?: Fields<
      | 'unitId'
      | 'tenantSpuId'
      | 'colorId'
      | 'sizeId'
      | 'commitNum'
      | 'price'
      | 'realPrice'
      | 'money'
      | 'rem'
    >[];
  };
  'vx-inv-move-bill-list': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'inOutType'
    | 'id'
    | 'ids'
    | 'bizDateS'
    | 'bizDateE'
    | 'createdDateGte'
    | 'createdDateLte'
    | 'flagIn'
    | 'searchToken'
    | 'orderBy'
    | 'shopId'
    | 'otherShopId'
    | 'deliver'
    | 'receiver'
    | 'tenantSpuId'
  >;
  'vx-inv-move-in-bill-cancel': Fields<'id'>;
  'vx-inv-move-in-bill-receive': Fields<'receiver'>;
  'vx-inv-move-out-bill-cancel': Fields<'id'>;
  'vx-inv-move-out-bill-getBeanById': Fields<'wrapper' | 'id' | 'from'>;
  'vx-inv-move-out-bill-saveFromAskSum': Fields<'askBillIds'> & {
    /**
     * The head holds what the whole form has in common, and it is closed to these five names. The
     * receiving side is deliberately not to be looked for here: otherShopId stands on each line of
     * details, so main.otherShopId does not compile. main and details are both optional, and
     * having one does not imply the other.
     */
    main?: Fields<'ownerId' | 'deliver' | 'shopId' | 'bizDate' | 'srcType'>;
    /**
     * Because otherShopId is part of each line, one form can cover several shops: lines with
     * otherShopId 7, 9 and 7 concern two shops, and code that needs them apart has to group the
     * lines first. The same goods may therefore occur more than once with different shops.
     * askBillIds stands on the form alone, so a line does not tell which of those bills it comes
     * from.
     */
    details?: Fields<'otherShopId' | 'tenantSpuId' | 'colorId' | 'sizeId' | 'num'>[];
  };
  'vx-inv-move-prein-bill-cancel': Fields<'id'>;
  'vx-inv-stat-skuInvNumList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'searchToken'
    | 'shopId'
    | 'suppId'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
    | 'colorIds'
    | 'sizeIds'
    | 'marketDateGte'
    | 'marketDateLte'
    | 'flag'
    | 'orderBy'
  >;
  'vx-inv-stat-spuInvNumList': Fields<
    | 'searchToken'
    | 'shopId'
    | 'suppId'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
    | 'colorIds'
    | 'sizeIds'
    | 'flag'
    | 'marketDateGte'
    | 'marketDateLte'
    | 'orderBy'
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
  >;
  'vx-inv-trans-backFromSeasonalInv': {
    /**
     * The form consists of this range alone, and the range itself is optional, so an empty object
     * is a valid form. Reading it takes an optional step before either tenantSpuIds or
     * spuQryParam. Both ways of naming goods can be present together, as in the ranges of the
     * vx-dres-spu methods.
     */
    spuRange?: Fields<'tenantSpuIds'> & {
      /**
       * Unlike the vx-dres-spu ranges, the conditions are listed and closed, so a new one must be
       * added here before it can be read. All of them except flags are also fields of
       * vx-dres-spu-listInSeasonalInv, which means a filter used for that list fits here once its
       * paging, search switches and id fields are left out.
       */
      spuQryParam?: Fields<
        | 'searchToken'
        | 'classId'
        | 'classIds'
        | 'brandId'
        | 'suppId'
        | 'season'
        | 'marketDateStart'
        | 'marketDateEnd'
        | 'isMallSpu'
        | 'proDateGte'
        | 'proDateLte'
        | 'flags'
      >;
    };
  };
  'vx-inv-trans-toSeasonalInv': {
    /**
     * This range has the same build as in vx-inv-trans-backFromSeasonalInv, with ids and
     * conditions side by side, but its conditions go further. A helper for both directions should
     * take the narrower type if it needs only the shared conditions, so that it cannot read a name
     * that one of the two forms lacks.
     */
    spuRange?: Fields<'tenantSpuIds'> & {
      /**
       * Here the twelve conditions of vx-inv-trans-backFromSeasonalInv are joined by flag and
       * hiddenZeroStockNum. flag and flags are two separate fields and can both be set, and the
       * type does not say how they combine. All fourteen names are also fields of
       * vx-dres-spu-list, so a filter from that list keeps its names here. When adding a
       * condition, decide for each direction whether it applies, since the two lists are kept
       * separately.
       */
      spuQryParam?: Fields<
        | 'searchToken'
        | 'classId'
        | 'classIds'
        | 'brandId'
        | 'suppId'
        | 'season'
        | 'marketDateStart'
        | 'marketDateEnd'
        | 'isMallSpu'
        | 'proDateGte'
        | 'proDateLte'
        | 'flags'
        | 'flag'
        | 'hiddenZeroStockNum'
      >;
    };
  };
  'vx-job-vxOnceJobInfoDubbo-listV1': Fields<
    'wrapper' | 'pageNo' | 'pageSize' | 'bizTypes' | '_sec_keyVer' | '_sec_token'
  >;
  'vx-logis-details': Open;
  'vx-logis-findTrackList': Open;
  'vx-logis-printLogisOrder': Fields<'billId' | 'hideSendInfoFlag'>;
  'vx-mallPrice-getDefaultSMallPrice': Open;
  'vx-mallPriceMap-disable': Open;
  'vx-mallPriceMap-enable': Open;
  'vx-mallPriceMap-findList': Fields<'shopId' | 'wrapper'>;
  'vx-mallPriceMap-getById': Fields<'id' | 'wrapper'>;
  'vx-mallPriceMap-save': Fields<'localPriceTypeId' | 'percentage' | 'addition' | 'pricedec'>;
  'vx-mdm-applyForRechargeMoney': Fields<'isPend' | 'main' | 'payways' | 'fin'>;
  'vx-mdm-attendance-findEmployees': Fields<'shopId' | 'pageNo' | 'pageSize' | 'wrapper'>;
  'vx-mdm-attendance-saveEmployee': Open;
  'vx-mdm-attendance-stat': Fields<'bizDate' | 'shopId' | 'pageNo' | 'pageSize' | 'wrapper'>;
  'vx-mdm-bankCardDetect': Fields<'bankUrl'>;
  'vx-mdm-branch-rechargeSmsBycrm': Fields<'productId'>;
  'vx-mdm-cancelSelfAuthorization': Open;
  'vx-mdm-cancleAuthorization': Fields<'shopId' | 'unitId' | 'staffId'>;
  'vx-mdm-canclePayForCollectMoney': Fields<'isPend' | 'id'>;
  'vx-mdm-cancleSepcialAuthStaff': Fields<'staffId' | 'authPhone'>;
  'vx-mdm-checkSmsSetting': Open;
  'vx-mdm-confirmAuthorization': Fields<
    'staffId' | 'authPhone' | 'verifyCode' | 'account' | 'unitId' | 'shopId'
  >;
  'vx-mdm-createCustomerByVisitor': Fields<'id'>;
  'vx-mdm-cust-rule-get': Fields<'onlyExists' | 'includeCustNum' | 'flag'>;
  'vx-mdm-cust-rule-save': {
    /**
     * The form is nothing but this list, and an entry has no id, so custRank is the one that tells
     * entries apart. The type does not keep ranks unique: two entries with custRank 1 and
     * different discounts are accepted, and a reader that builds a map by rank would keep just the
     * last of them. A missing list and an empty one are different values, undefined and an array
     * of length 0.
     */
    list?: Fields<'custRank' | 'custRankName' | 'scoreValueClause' | 'discount'>[];
  };
  'vx-mdm-customerListByBirth': Fields<'pageNo' | 'pageSize' | 'flag' | 'orderBy'>;
  'vx-mdm-fetchChainStaffList': Open;
  'vx-mdm-fetchCouponsAndTimesCard': Fields<'compId'>;
  'vx-mdm-fetchCustomerOperationsRuleList': Fields<'pageNo' | 'pageSize'>;
  'vx-mdm-fetchLastSaleDays': Fields<'compId' | 'shopId'>;
  'vx-mdm-fetchSupplierList': Fields<
    | 'wrapper'
    | 'pageNo'
    | 'pageSize'
    | 'includeBalance'
    | 'searchList'
    | 'shopId'
    | 'flag'
    | 'debtFlag'
    | 'createdDateGte'
    | 'createdDateLte'
    | 'nextBirthdayGte'
    | 'nextBirthdayLte'
    | 'lastDateNull'
    | 'unConsumeDaysGte'
    | 'vipFlag'
    | 'cardRecFlag'
    | 'staffIds'
    | 'svipId'
    | 'nonFollowUpDays'
    | 'referrerId'
    | 'customerLabel'
    | 'orderBy'
    | 'orderByDesc'
    | 'queryByBirth'
    | 'rank'
    | 'searchToken'
    | 'id'
    | 'forceNewest'
  >;
  'vx-mdm-fetchSupplierListV2': Fields<'searchToken' | 'wrapper' | 'pageSize' | 'fillData'>;
  'vx-mdm-getFamilyDetail': Fields<'id' | 'wrapper'>;
  'vx-mdm-getFamilyList': Fields<'custId' | 'flag' | 'orderBy' | 'wrapper'>;
  'vx-mdm-getLatestFollowUp': Fields<'custId'>;
  'vx-mdm-getSalesBillList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'orderBy'
    | 'orderByDesc'
    | 'ownerId'
    | 'wrapper'
    | 'proDateGte'
    | 'proDateLte'
  >;
  'vx-mdm-getSmsBalance': Open;
  'vx-mdm-getSmsBalnaceChangeLogPdf': Open;
  'vx-mdm-getSmsTenantTemplateList': Fields<'catId'>;
  'vx-mdm-getUnitSmsBalance': Open;
  'vx-mdm-idCardDetect': Fields<'frontUrl' | 'backUrl'>;
  'vx-mdm-listCustForCouponV2': Fields<
    | 'couponId'
    | 'flag'
    | 'searchToken'
    | 'haveCoupon'
    | 'pageNo'
    | 'pageSize'
    | 'rank'
    | 'svipId'
    | 'nextBirthdayGte'
    | 'nextBirthdayLte'
    | 'unConsumeDaysGte'
    | 'lastDateNull'
    | 'scoreGte'
    | 'scoreLte'
    | 'balanceGte'
    | 'balanceLte'
    | 'customerLabel'
    | 'haveCard'
  >;
  'vx-mdm-loadAllStaff': Open;
  'vx-mdm-loadAuthorizationList': Open;
  'vx-mdm-loadSpecialAuthList': Open;
  'vx-mdm-loadSpecialAuthStaff': Open;
  'vx-mdm-loadVisitorList': Fields<'wrapper' | 'pageNo'>;
  'vx-mdm-merchant-commit': Open;
  'vx-mdm-merchant-finCashBill-create': Open;
  'vx-mdm-merchant-finCashBill-get': Fields<'id'>;
  'vx-mdm-merchant-findFinCashBill': Open;
  'vx-mdm-merchant-genH5Params': Fields<'newFlag' | 'subMerchantId'>;
  'vx-mdm-merchant-get': Open;
  'vx-mdm-merchant-getMerchantH5Url': Open;
  'vx-mdm-merchant-getPayAgreementUrl': Open;
  'vx-mdm-merchant-getSignContract': Open;
  'vx-mdm-merchant-getSubMchBankInfo': Fields<'shopId'>;
  'vx-mdm-merchant-getWalletParams': Open;
  'vx-mdm-merchant-save': Fields<
    | 'id'
    | 'ownerName'
    | 'ownerIdCard'
    | 'ownerIdCardValid'
    | 'ownerIdCardFront'
    | 'ownerIdCardBack'
    | 'shopAppearDoc'
    | 'shopInsideDoc'
    | 'subMchAddress'
    | 'ownerPhone'
    | 'provCode'
    | 'areaCode'
    | 'cityCode'
    | 'addrDetail'
    | 'bankDocId'
    | 'bankAccountNo'
    | 'bankName'
  >;
  'vx-mdm-merchant-sendVerifyCode': Fields<'id'>;
  'vx-mdm-merchant-walletInfo': Open;
  'vx-mdm-org-disable': Fields<'id'>;
  'vx-mdm-org-enable': Fields<'id'>;
  'vx-mdm-org-getFull': Fields<'id' | 'wrapper'>;
  'vx-mdm-org-logi-batchImport': { list?: Fields<'logiName' | 'logiCode'>[] };
  'vx-mdm-org-logi-list': Open;
  'vx-mdm-org-saveFull': Open;
  'vx-mdm-org-shop-list': Fields<
    'pageSize' | 'deviceNo' | 'bdomainCode' | 'wrapper' | 'flag' | 'ignore'
  >;
  'vx-mdm-org-shop-list-by-device': Fields<
    'pageSize' | 'deviceNo' | 'bdomainCode' | 'wrapper' | 'flag'
  >;
  'vx-mdm-org-shop-list-forVornexTouchSticker': Fields<'pageSize' | 'wrapper' | 'flag'>;
  'vx-mdm-org-shop-qrcode-delete': Open;
  'vx-mdm-org-shop-qrcode-findByShopId': Fields<'shopId' | 'wrapper'>;
  'vx-mdm-org-shop-qrcode-multiDelete': Open;
  'vx-mdm-org-shop-qrcode-save': Open;
  'vx-mdm-org-shop-updateShowOrder': { list?: Fields<'shopId' | 'unitId'>[] };
  'vx-mdm-payForGiveMoney': Fields<
    'shopId' | 'ownerId' | 'compId' | 'id' | 'accountId' | 'payMoney' | 'payCap' | 'proDate' | 'rem'
  >;
  'vx-mdm-payForRechargeMoney': Fields<'isPend' | 'main' | 'payways' | 'fin' | 'giveCoupons'>;
  'vx-mdm-payMoneyDetail': Fields<'id' | 'wrapper'>;
  'vx-mdm-payMoneyList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'compId'
    | 'orderBy'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopId'
    | 'flag'
    | 'hasOnlinePay'
    | 'hasAliOnlinePay'
    | 'hasWxOnlinePay'
    | 'onlinePayFlagIn'
    | 'bizTypeIn'
    | 'createdDateGte'
    | 'createdDateLte'
    | 'ownerId'
    | 'accountId'
  >;
  'vx-mdm-receiver-addr-list': Fields<'compId'>;
  'vx-mdm-relevanceVisitor': Fields<'id' | 'localCustId'>;
  'vx-mdm-rofa-change-unit': Fields<'unitId' | 'mobile' | 'shopId'>;
  'vx-mdm-rofa-login': Open;
  'vx-mdm-rofa-loginByPassword': Open;
  'vx-mdm-rofa-loginMockToken': Open;
  'vx-mdm-saveCustomer': {
    /**
     * The customer's own fields are not listed, so each reads as any and a misspelt name goes
     * unnoticed by the compiler. Only this part is free: the form around it is closed to userCust,
     * address and extProps, so a customer field placed at the top of the form cannot be read
     * there.
     */
    userCust?: Open;
    /**
     * Only detailAddr can be read, since this object has no Open. The address sits beside userCust
     * and not within it, so code that passes userCust on by itself leaves the address behind.
     */
    address?: Fields<'detailAddr'>;
    /**
     * Extra properties come as name and value pairs in an array, not as an object with the names
     * as keys. For [{ propName: 'a', propVal: 1 }] the value is found by searching for the entry
     * whose propName is 'a', while extProps.a does not exist. The array form also allows the same
     * propName twice, so a reader has to settle whether the first or the last one counts.
     */
    extProps?: Fields<'propName' | 'propVal'>[];
  };
  'vx-mdm-saveScoreChange': Fields<'shopId' | 'traderId' | 'traderKind' | 'ownerId' | 'score'>;
  'vx-mdm-saveSepcialAuthStaff': Fields<'staffId' | 'shopIds' | 'authPhone' | 'verifyCode'>;
  'vx-mdm-searchCustomerBalanceNoteList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'compId'
    | 'wrapper'
    | 'proDateGte'
    | 'proDateLte'
    | 'orderBy'
    | 'hasOnlinePay'
    | 'shopId'
    | 'searchToken'
  >;
  'vx-mdm-searchSupplierBalanceNoteList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'compId'
    | 'wrapper'
    | 'proDateGte'
    | 'proDateLte'
    | 'orderBy'
    | 'hasOnlinePay'
    | 'shopId'
    | 'searchToken'
  >;
  'vx-mdm-sendCode': Open;
  'vx-mdm-sendCouponsFromCustOperation': Fields<
    'rows' | 'customerTypeCode' | 'ruleId' | 'planDate' | 'templateId'
  >;
  'vx-mdm-session-valid': Open;
  'vx-mdm-shop-listInMultiUnitBySn': Fields<'pageSize' | 'deviceNo' | 'bdomainCode' | 'sn'>;
  'vx-mdm-staff-checkPassword': Open;
  'vx-mdm-staff-listCtlLevel': Fields<'pageSize' | 'wrapper'>;
  'vx-mdm-staff-sendCode': Open;
  'vx-mdm-staff-staffAuthAbleChainAuthShop': Open;
  'vx-mdm-staff-updateRofaPassword': Open;
  'vx-mdm-syncCustToCurrShop': Fields<'id'>;
  'vx-mdm-syncSuppToCurrShop': Fields<'suppId' | 'shopId'>;
  'vx-mdm-updateCustomerAvatar': Fields<'id' | 'avatar'>;
  'vx-mdm-updateStaffLoginPwd': Fields<'staffId' | 'newPassword' | 'bdomainCode'>;
  'vx-mdm-user-cust-disable': Fields<'id'>;
  'vx-mdm-user-cust-disableBatch': Fields<'ids'> & {
    /**
     * Customers are named either by ids or by these conditions, and the type allows both at once.
     * The twenty-one names are all fields of vx-mdm-user-cust-list, so a filter set there can be
     * taken over. pageNo and pageSize are left out, so the conditions describe a set of customers
     * and not one page of it. orderBy and orderByDesc are among the names although they affect
     * only the order and not which customers match.
     */
    queryParam?: Fields<
      | 'flag'
      | 'debtFlag'
      | 'createdDateGte'
      | 'createdDateLte'
      | 'nextBirthdayGte'
      | 'nextBirthdayLte'
      | 'lastDateNull'
      | 'unConsumeDaysGte'
      | 'vipFlag'
      | 'cardRecFlag'
      | 'staffIds'
      | 'svipId'
      | 'nonFollowUpDays'
      | 'referrerId'
      | 'customerLabel'
      | 'orderBy'
      | 'orderByDesc'
      | 'queryByBirth'
      | 'shopId'
      | 'rank'
      | 'searchToken'
    >;
  };
  'vx-mdm-user-cust-enable': Fields<'id'>;
  'vx-mdm-user-cust-enableBatch': Fields<'ids'> & {
    /**
     * The names are the same twenty-one, in the same order, as in vx-mdm-user-cust-disableBatch.
     * The two lists are written out separately, so a condition added to one does not appear in the
     * other, and shared code could then read it from only one of the forms. flag is one of the
     * conditions, and it is distinct from the change of state that the method name speaks of.
     */
    queryParam?: Fields<
      | 'flag'
      | 'debtFlag'
      | 'createdDateGte'
      | 'createdDateLte'
      | 'nextBirthdayGte'
      | 'nextBirthdayLte'
      | 'lastDateNull'
      | 'unConsumeDaysGte'
      | 'vipFlag'
      | 'cardRecFlag'
      | 'staffIds'
      | 'svipId'
      | 'nonFollowUpDays'
      | 'referrerId'
      | 'customerLabel'
      | 'orderBy'
      | 'orderByDesc'
      | 'queryByBirth'
      | 'shopId'
      | 'rank'
      | 'searchToken'
    >;
  };
  'vx-mdm-user-cust-getFullDtoById': Fields<'id' | 'wrapper'>;
  'vx-mdm-user-cust-list': Fields<
    | 'wrapper'
    | 'pageNo'
    | 'pageSize'
    | 'includeBalance'
    | 'searchList'
    | 'flag'
    | 'debtFlag'
    | 'createdDateGte'
    | 'createdDateLte'
    | 'nextBirthdayGte'
    | 'nextBirthdayLte'
    | 'lastDateNull'
    | 'unConsumeDaysGte'
    | 'vipFlag'
    | 'cardRecFlag'
    | 'staffIds'
    | 'svipId'
    | 'nonFollowUpDays'
    | 'referrerId'
    | 'customerLabel'
    | 'orderBy'
    | 'orderByDesc'
    | 'queryByBirth'
    | 'shopId'
    | 'rank'
    | 'searchToken'
    | 'id'
    | 'forceNewest'
  >;
  'vx-mdm-user-cust-stat': Fields<'compId' | 'shopId'>;
  'vx-mdm-user-cust-updateNewCustFront': Fields<'mode'>;
  'vx-mdm-user-logout': Open;
  'vx-mdm-user-registerMessageCid': Fields<'cid'>;
  'vx-mdm-user-setUserLocation': Open;
  'vx-mdm-userCust-checkUq': Fields<'checkType' | 'curId' | 'checkToken'>;
  'vx-mdm-userShop-assignableRofaAccounts': Fields<'pageNo' | 'pageSize' | 'wrapper'>;
  'vx-mkt-findDimSpuByEventPlanId': Fields<'pageNo' | 'pageSize' | 'wrapper' | 'planId'>;
  'vx-mp-getUserShopBuyData': Fields<'mpErpId'>;
  'vx-mp-shareBillList': Fields<
    'shopid' | 'epid' | 'sn' | 'mpUserId' | 'pageRows' | 'pageOffset' | 'wrapper'
  >;
  'vx-mp-sumEsBillShopInfo': Fields<'mpErpId'>;
  'vx-mp-sumEsBillStyleInfo': Fields<
    'mpErpId' | 'sortField' | 'sortOrder' | 'pageNo' | 'pageSize' | 'wrapper'
  >;
  'vx-om-getPositionList': Open;
  'vx-om-role-disable': Fields<'id'>;
  'vx-om-role-enable': Fields<'id'>;
  'vx-om-role-getWithPrivs': Fields<'id' | 'wrapper'>;
  'vx-om-role-reset': Fields<'id'>;
  'vx-om-role-saveWithPrivs': Fields<'name' | 'sysFlag' | 'funcs' | 'showFlag' | 'id' | 'flag'> & {
    /**
     * Each entry pairs a colAlias with a mode, so columns are looked up by searching the array.
     * Columns without an entry have no mode in the form, and the reader has to choose what that
     * means. The type does not prevent two entries with the same colAlias and different modes.
     */
    cols?: Fields<'colAlias' | 'mode'>[];
    /**
     * This is a single object, not a list like cols, and it knows one name. If roleParams or the
     * name within it is missing, the result is undefined, which is falsy but not equal to false,
     * so a strict comparison with false treats an omitted setting differently from one that was
     * switched off.
     */
    roleParams?: Fields<'onlyShowOwnSales'>;
  };
  'vx-omc-aiFitting-seller-genShareId': Fields<
    | 'tenantSpuIds'
    | 'showPriceFlag'
    | 'showAddToCartFlag'
    | 'maxFittingCount'
    | 'maxFittingCountPerCustomer'
  >;
  'vx-omc-aiFitting-seller-getAccount': Open;
  'vx-omc-aiFitting-seller-getAiFittingEntranceConfig': Open;
  'vx-omc-aiFitting-seller-getConfig': Open;
  'vx-osm-rofa-getH5Url': Open;
  'vx-pay-citic-applyPayForSubMch': Fields<'applyRecordId'>;
  'vx-pay-citic-createRecordOnce': Fields<
    | 'tenantId'
    | 'productType'
    | 'mchName'
    | 'mchTel'
    | 'contact'
    | 'commTel'
    | 'commEmail'
    | 'licenceNo'
    | 'licenceNoValidity'
    | 'identityNo'
    | 'identityNoValidity'
    | 'provCode'
    | 'cityCode'
    | 'areaCode'
    | 'addr'
    | 'memo'
    | 'settleAcctName'
    | 'settleAcct'
    | 'acctType'
    | 'acctIdNo'
    | 'acctPhone'
    | 'settleBankAllName'
    | 'settleBankCode'
    | 'isCiticAcct'
    | 'taxLicense'
  > &
    Open;
  'vx-pay-citic-getApplyRecordbyTenantId': Fields<'tenantId'>;
  'vx-pay-findBanks': Open;
  'vx-printV2-printers': Fields<'sn'>;
  'vx-printer-checkPrinterV2': Fields<'printerMac' | 'sn'>;
  'vx-printer-cloudPrintTest': Fields<'clientDeviceNo' | 'printChannelId'>;
  'vx-printer-device-config-list': Fields<
    | 'productCode'
    | 'productVersion'
    | 'clientDeviceNo'
    | 'tenantId'
    | 'deviceType'
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'showOnline'
  >;
  'vx-printer-device-config-save': Fields<
    | 'productCode'
    | 'productVersion'
    | 'clientDeviceNo'
    | 'tenantId'
    | 'deviceType'
    | 'flag'
    | 'code'
    | 'name'
    | 'sn'
    | 'params'
    | 'id'
    | 'checkBelong'
  >;
  'vx-printer-fetchCloudPrinterNo': Fields<'printChannelId' | 'clientDeviceNo'>;
  'vx-printer-fetchPZCodeSetting': Fields<'shopId' | 'printBillType'>;
  'vx-printer-fetchPrintPrinter': Open;
  'vx-printer-fetchPrinterTypes': Fields<'type'>;
  'vx-printer-fetchTagTemplates': Fields<'shopId'>;
  'vx-printer-firmwareCheckUpgrade': Open;
  'vx-printer-saveCloudPrinterNo': Fields<
    'clientDeviceNo' | 'connectTypeId' | 'printerTypeId' | 'printChannelId' | 'code' | 'checkCode'
  >;
  'vx-printer-savePrintPrinter': Fields<
    | 'id'
    | 'clientDeviceNo'
    | 'connectTypeId'
    | 'printerTypeId'
    | 'code'
    | 'checkCode'
    | 'flag'
    | 'printChannelId'
    | 'scene'
    | 'params'
    | 'printCount'
  >;
  'vx-qtr-common-getMainDetails': Fields<'finIoId' | 'wrapper' | 'viewId'>;
  'vx-qtr-groupon-platforms': Open;
  'vx-qtr-groupon-trustLogin': Open;
  'vx-qtr2-conf-dictListWithDresNum': Open;
  'vx-qtr2-unit-carryOpts': Open;
  'vx-qtr2-unit-carryUnit': Open;
  'vx-qtr2-unit-resetUnitForRofa': Fields<'phone' | 'verifyCode' | 'newIndustryId'>;
  'vx-qtr2-unit-sendVerifyCodeToBoss': Open;
  'vx-rofa-ai-shop-getSelfConfig': Open;
  'vx-rofa-ai-shop-saveSelfConfig': Open;
  'vx-rofa-aiTryOn-recordList': Fields<'yearMonth' | 'searchToken' | 'status'>;
  'vx-rofa-area-diary-for-diary': Fields<'startDate' | 'endDate' | 'shopIds'>;
  'vx-rofa-billRatioCoupPlan': Open;
  'vx-rofa-billRatioCoupPlan-disable': Fields<'id'>;
  'vx-rofa-billRatioCoupPlan-enable': Fields<'id'>;
  'vx-rofa-billRatioCoupPlan-save': Fields<'id' | 'shopId' | 'shopIds' | 'ratio' | 'roundMode'>;
  'vx-rofa-billedCoupsPlan': Open;
  'vx-rofa-billedCoupsPlan-apply': Fields<'proDate'> & {
    /**
     * Goods are named by spuId and skuId here, not by the trio of tenantSpuId, colorId and sizeId
     * found in bill lines, and the quantity is buyNum instead of num. Lines of vx-rofa-saveBill
     * therefore need to be converted first: handed over unchanged, they would supply price but
     * leave skuId and buyNum undefined. Lines have no money field, so an amount has to be worked
     * out from price and buyNum.
     */
    details?: Fields<'spuId' | 'skuId' | 'price' | 'buyNum' | 'special'>[];
  };
  'vx-rofa-billedCoupsPlan-disable': Fields<'id'>;
  'vx-rofa-billedCoupsPlan-enable': Fields<'id'>;
  'vx-rofa-billedCoupsPlan-save': Fields<'id' | 'shopId' | 'includeSpecial' | 'shopIds'> & {
    /**
     * Each rule couples one treshold with its own coupons, so the same coupon may come back under
     * several rules: treshold 100 with one of coupon 5, and treshold 300 with three of it. The
     * type promises neither sorted nor distinct tresholds, so code that seeks the highest one
     * reached must compare them all or sort first. The key has to be written treshold, exactly as
     * here, because rules are closed and another spelling does not compile.
     */
    rules?: (Fields<'treshold'> & { coupons?: Fields<'id' | 'num' | 'caption'>[] })[];
  };
  'vx-rofa-billedGifts-stat': Fields<
    'pageNo' | 'pageSize' | 'wrapper' | 'grantDateGte' | 'grantDateLte' | 'shopIds' | 'searchToken'
  > &
    Open;
  'vx-rofa-bot-status': Open;
  'vx-rofa-cancellationCheckPlan': Fields<'id'>;
  'vx-rofa-cardRechargeBill-checkOnlinePayFlag': Fields<'billId'>;
  'vx-rofa-cardRechargeBill-launchMisOnlinePay': Fields<
    'billId' | 'payCode' | 'deviceModel' | 'deviceSn' | 'deviceId' | 'longitude' | 'latitude'
  >;
  'vx-rofa-chain-already-apply': Fields<'chainUniCode'>;
  'vx-rofa-chain-confirmJoin': Fields<'chainUniCode' | 'rofaName'> & {
    /**
     * Being in this list does not by itself mean a shop was chosen, as each entry carries
     * isSelected. With three entries of which one has isSelected set, the length is 3 but the
     * choice is one shop, so filter before counting or storing. Entries are Open and may bring
     * along the rest of a shop record. The form around them is Open too, but shops keeps its
     * declared shape.
     */
    shops?: (Fields<'shopId' | 'isSelected'> & Open)[];
  } & Open;
  'vx-rofa-chain-distSett-joinedDist': Open;
  'vx-rofa-chain-distSett-profile': Open;
  'vx-rofa-chain-joinedChain-list': Fields<'pageNo' | 'pageSize' | 'wrapper'>;
  'vx-rofa-chain-link-getLinkAskBillList': Fields<
    'pageNo' | 'pageSize' | 'wrapper' | 'flag' | 'orderBy' | 'ownerId' | 'suppId' | 'searchToken'
  > &
    Open;
  'vx-rofa-chain-link-getLinkDistBillList': Fields<
    'flag' | 'searchToken' | 'pageNo' | 'pageSize' | 'wrapper'
  >;
  'vx-rofa-chain-pur-distBill-detail': Fields<
    'distBillId' | 'chainUniCode' | 'chainOrgId' | 'upUniCode' | 'upUnitId' | 'purBillId'
  >;
  'vx-rofa-chain-pur-distBill-diff': Fields<
    'distBillId' | 'chainUniCode' | 'chainOrgId' | 'upUniCode' | 'upUnitId' | 'purBillId'
  >;
  'vx-rofa-chain-pur-distBill-list': Fields<
    'flag' | 'searchToken' | 'pageNo' | 'pageSize' | 'wrapper'
  >;
  'vx-rofa-chain-replen-invalidBatch': Fields<'ids'>;
  'vx-rofa-chain-settle-mode': Open;
  'vx-rofa-chain-shop-chainCtrlMkt': Open;
  'vx-rofa-chain-shop-list': Fields<
    'chainUniCode' | 'joinedFlag' | 'pageNo' | 'pageSize' | 'wrapper'
  >;
  'vx-rofa-chain-shop-useChainScore': Open;
  'vx-rofa-chain-spu-getChainSpuByBarcode': Fields<'suppId' | 'barcode' | 'wrapper'>;
  'vx-rofa-chain-spu-getChainSpuList': Fields<
    'pageNo' | 'pageSize' | 'wrapper' | 'shopId' | 'suppId' | 'searchToken' | 'classId'
  >;
  'vx-rofa-chain-spu-getLocalChain': Fields<
    | 'chainUniCode'
    | 'chainSkuIds'
    | 'suppId'
    | 'purPrice'
    | 'chainSpuId'
    | 'tenantSpuId'
    | 'coverFlag'
  >;
  'vx-rofa-chain-spu-listReplenishmentProposal': Fields<
    'suppId' | 'pageNo' | 'pageSize' | 'wrapper' | 'searchToken'
  >;
  'vx-rofa-chain-supp-bind': Open;
  'vx-rofa-chain-supp-getShopChainSuppList': Fields<
    'shopId' | 'type' | 'pageNo' | 'pageSize' | 'wrapper'
  >;
  'vx-rofa-chain-supp-list': Fields<'chainUniCode' | 'pageNo' | 'pageSize' | 'wrapper'>;
  'vx-rofa-chain-supp-verifyUnBind': Fields<'suppId'>;
  'vx-rofa-chainPurRefundVerify': Fields<'details' | 'main'>;
  'vx-rofa-changeLog-listByCust': Fields<'pageNo' | 'pageSize' | 'custId'>;
  'vx-rofa-checkAllGoodPurchageNum': Fields<'details'>;
  'vx-rofa-checkAllGoodSalesNum': Fields<'details' | 'detIdNotEq'>;
  'vx-rofa-checkRepGoodSalesReturn': Fields<'details'>;
  'vx-rofa-commitScanData': Fields<
    | 'hashKey'
    | 'details'
    | 'billId'
    | 'billVer'
    | 'type'
    | 'billNo'
    | 'sn'
    | 'epid'
    | 'compId'
    | 'favorMoney'
    | 'otherCost'
    | 'paidMoney'
    | 'totalMoney'
    | 'totalNum'
    | 'proDate'
    | 'isPublic'
    | 'fin'
    | 'payways'
  >;
  'vx-rofa-commitScanOrderData': Fields<
    | 'hashKey'
    | 'details'
    | 'billId'
    | 'billVer'
    | 'type'
    | 'billNo'
    | 'sn'
    | 'epid'
    | 'compId'
    | 'favorMoney'
    | 'otherCost'
    | 'paidMoney'
    | 'totalMoney'
    | 'totalNum'
    | 'proDate'
    | 'isPublic'
    | 'fin'
    | 'payways'
  >;
  'vx-rofa-common-pushDingTalkNotify': Fields<'message' | 'scene'>;
  'vx-rofa-copyCheckPlan': Fields<'id'>;
  'vx-rofa-customerOperations-activeCustList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'lastDateNull'
    | 'unConsumeDaysGte'
    | 'staffIds'
    | 'nonFollowUpDays'
    | 'customerLabel'
    | 'wrapper'
    | 'expKind'
    | 'searchToken'
  >;
  'vx-rofa-customerOperations-birthday-custList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'lastDateNull'
    | 'unConsumeDaysGte'
    | 'staffIds'
    | 'nonFollowUpDays'
    | 'customerLabel'
    | 'wrapper'
    | 'expKind'
    | 'searchToken'
  >;
  'vx-rofa-customerOperations-churnCustList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'lastDateNull'
    | 'unConsumeDaysGte'
    | 'staffIds'
    | 'nonFollowUpDays'
    | 'customerLabel'
    | 'wrapper'
    | 'expKind'
    | 'searchToken'
  >;
  'vx-rofa-customerOperations-couponExpiringCustList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'lastDateNull'
    | 'unConsumeDaysGte'
    | 'staffIds'
    | 'nonFollowUpDays'
    | 'customerLabel'
    | 'wrapper'
    | 'expKind'
    | 'searchToken'
  >;
  'vx-rofa-customerOperations-inactiveCustList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'lastDateNull'
    | 'unConsumeDaysGte'
    | 'staffIds'
    | 'nonFollowUpDays'
    | 'customerLabel'
    | 'wrapper'
    | 'expKind'
    | 'searchToken'
  >;
  'vx-rofa-customerOperations-listCustByRule': Fields<
    | 'id'
    | 'pageNo'
    | 'pageSize'
    | 'lastDateNull'
    | 'unConsumeDaysGte'
    | 'staffIds'
    | 'nonFollowUpDays'
    | 'customerLabel'
    | 'wrapper'
    | 'expKind'
    | 'searchToken'
  >;
  'vx-rofa-customerOperations-newTradeCustList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'lastDateNull'
    | 'unConsumeDaysGte'
    | 'staffIds'
    | 'nonFollowUpDays'
    | 'customerLabel'
    | 'wrapper'
    | 'expKind'
    | 'searchToken'
  >;
  'vx-rofa-customerOperations-potentialCustList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'lastDateNull'
    | 'unConsumeDaysGte'
    | 'staffIds'
    | 'nonFollowUpDays'
    | 'customerLabel'
    | 'wrapper'
    | 'expKind'
    | 'searchToken'
  >;
  'vx-rofa-dealCheckPlan': Fields<'bizDate' | 'id'>;
  'vx-rofa-diary-findOperatingProfit': Fields<
    'searchCount' | 'searchSum' | 'shopIds' | 'proDateGte' | 'proDateLte' | 'timeKind' | 'now'
  >;
  'vx-rofa-diary-findProfitSum': Fields<
    | 'groupType'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopIds'
    | 'searchToken'
    | 'suppId'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
  >;
  'vx-rofa-disableBirthdayCouponPlan': Fields<'id'>;
  'vx-rofa-disableMemberDayCouponPlan': Fields<'id'>;
  'vx-rofa-disableNewUserCouponPlan': Fields<'id'>;
  'vx-rofa-eb-trustLogin': Fields<'productCode' | 'productVersion'>;
  'vx-rofa-enableMemberDayCouponPlan': Fields<'id'>;
  'vx-rofa-fetchCheckPlanList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'proDateGte'
    | 'proDateLte'
    | 'showDel'
    | 'flag'
    | 'searchKey'
    | 'shopId'
    | 'createdBy'
    | 'hasDiff'
    | 'checkType'
    | 'tenantSpuId'
  >;
  'vx-rofa-fetchCustomerAnalyseDataWithRecharge': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'searchToken'
    | 'proDateGte'
    | 'proDateLte'
    | 'orderBy'
    | 'shopIds'
  >;
  'vx-rofa-fetchCustomerAnalyseDataWithScore': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'searchToken'
    | 'proDateGte'
    | 'proDateLte'
    | 'orderBy'
    | 'shopIds'
  >;
  'vx-rofa-fetchDayEndList': Fields<'shopIds' | 'pageSize' | 'proDateGte' | 'proDateLte'>;
  'vx-rofa-fetchDayEndSum': Fields<'shopIds' | 'proDateGte' | 'proDateLte'>;
  'vx-rofa-fetchLastPrice': Fields<'compId' | 'tenantSpuIds' | 'shopId'>;
  'vx-rofa-fetchListCustForCoup': Fields<'coupId' | 'searchToken' | 'custRange' | 'pageSize'>;
  'vx-rofa-fetchListForSeller': Fields<
    | 'flags'
    | 'sendType'
    | 'bizType'
    | 'bizTypeNe'
    | 'idNotIn'
    | 'searchToken'
    | 'pageNo'
    | 'pageSize'
  >;
  'vx-rofa-fetchMatPercentData': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'orderByDesc'
    | 'proDateGte'
    | 'proDateLte'
    | 'typeId'
    | 'shopIds'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
    | 'suppId'
    | 'marketDateGte'
    | 'marketDateLte'
  >;
  'vx-rofa-fetchMatStatisticsSalesData': Fields<
    | 'pageNo'
    | 'proDateGte'
    | 'proDateLte'
    | 'orderBy'
    | 'orderByDesc'
    | 'shopIds'
    | 'searchToken'
    | 'suppId'
    | 'season'
    | 'brandId'
    | 'classId'
  >;
  'vx-rofa-fetchMatStatisticsUnsalesData': Fields<
    | 'wrapper'
    | 'pageNo'
    | 'pageSize'
    | 'shopIds'
    | 'searchToken'
    | 'suppId'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'marketDateStart'
    | 'marketDateEnd'
  >;
  'vx-rofa-fetchPdfData': Fields<'shopIds' | 'proDateGte' | 'proDateLte'>;
  'vx-rofa-fetchProfitByBill': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'orderByDesc'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopIds'
    | 'searchList'
    | 'searchSum'
    | 'searchCount'
    | 'suppId'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
  >;
  'vx-rofa-fetchProfitByBrand': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'orderByDesc'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopIds'
    | 'searchList'
    | 'searchSum'
    | 'searchCount'
    | 'suppId'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
  >;
  'vx-rofa-fetchProfitByCust': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'orderByDesc'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopIds'
    | 'searchList'
    | 'searchSum'
    | 'searchCount'
    | 'suppId'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
  >;
  'vx-rofa-fetchProfitBySeller': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'orderByDesc'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopIds'
    | 'searchList'
    | 'searchSum'
    | 'searchCount'
    | 'suppId'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
  >;
  'vx-rofa-fetchProfitBySku': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'orderByDesc'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopIds'
    | 'searchList'
    | 'searchSum'
    | 'searchCount'
    | 'suppId'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
  >;
  'vx-rofa-fetchProfitBySupp': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'orderByDesc'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopIds'
    | 'searchList'
    | 'searchSum'
    | 'searchCount'
    | 'suppId'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
  >;
  'vx-rofa-fetchRechargeRankingData': Fields<
    'pageNo' | 'orderBy' | 'proDateGte' | 'proDateLte' | 'shopIds'
  >;
  'vx-rofa-fetchShopProfitData': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'orderByDesc'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopIds'
    | 'searchList'
    | 'searchSum'
    | 'searchCount'
  >;
  'vx-rofa-fetchSpuIntelligentCustomers': Fields<'tenantSpuId' | 'pageNo' | 'pageSize'>;
  'vx-rofa-fetchSpuReplenishmentList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'shopId'
    | 'searchToken'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'suppId'
    | 'marketDateGte'
    | 'marketDateLte'
  >;
  'vx-rofa-fetchSpuReturnList': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'shopId'
    | 'searchToken'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'suppId'
    | 'marketDateGte'
    | 'marketDateLte'
  >;
  'vx-rofa-fetchStatSpuStates': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'orderBy'
    | 'searchToken'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
    | 'suppId'
    | 'marketDateGte'
    | 'marketDateLte'
    | 'shopIds'
    | 'colorId'
    | 'sizeId'
    | 'proDateGte'
    | 'proDateLte'
    | 'hideNonSaleSku'
  >;
  'vx-rofa-fetchStatUnsalableDataV2': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'shopIds'
    | 'searchSum'
    | 'searchList'
    | 'searchToken'
    | 'season'
    | 'brandId'
    | 'classId'
    | 'classIds'
    | 'suppId'
    | 'marketDateGte'
    | 'marketDateLte'
  >;
  'vx-rofa-fetchStatisticsCustomerAnalyseData': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'searchToken'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopIds'
    | 'orderBy'
  >;
  'vx-rofa-fetchStatisticsStaffPerformanceData': Fields<
    'pageNo' | 'orderBy' | 'proDateGte' | 'proDateLte' | 'shopIds'
  >;
  'vx-rofa-finExpBill-deleteBill': Fields<'id'>;
  'vx-rofa-finExpBill-saveBill': Open;
  'vx-rofa-finInBill-deleteBill': Fields<'id'>;
  'vx-rofa-finInBill-saveBill': Open;
  'vx-rofa-finInExpBIll-getBillFull': Open;
  'vx-rofa-finInExpBill-findBillWithOneDet': Fields<
    | 'pageSize'
    | 'pageNo'
    | 'wrapper'
    | 'proDateGte'
    | 'proDateLte'
    | 'inExpType'
    | 'flag'
    | 'catId'
    | 'accountId'
  >;
  'vx-rofa-finInExpBill-findClsSumChart': Fields<
    'wrapper' | 'proDateGte' | 'proDateLte' | 'flag' | 'inExpType'
  >;
  'vx-rofa-finInExpBill-findClsSumList': Fields<
    'pageNo' | 'pageSize' | 'wrapper' | 'proDateGte' | 'proDateLte' | 'flag' | 'inExpType'
  >;
  'vx-rofa-finInExpDetail-list': Open;
  'vx-rofa-finInVipRechargeBill-deleteBill': Fields<'id'>;
  'vx-rofa-finInVipRechargeBill-getBillFull': Fields<'id' | 'wrapper'>;
  'vx-rofa-finInVipRechargeBill-listWithPayWays': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'compId'
    | 'orderBy'
    | 'flag'
    | 'shopId'
    | 'searchToken'
    | 'proDateGte'
    | 'proDateLte'
    | 'createdDateGte'
    | 'createdDateLte'
    | 'ownerId'
    | 'accountId'
    | 'printFlag'
    | 'onlinePayFlagIn'
    | 'hasOnlinePay'
    | 'hasAliOnlinePay'
    | 'hasWxOnlinePay'
  >;
  'vx-rofa-genAIDesc': Fields<'id' | 'billType'>;
  'vx-rofa-getBeginnerTasks': Fields<'deviceNo'>;
  'vx-rofa-getBillFull': Fields<'wrapper' | 'isPend' | 'id' | 'finIoId'>;
  'vx-rofa-getBillModifyRecord': Fields<'pageNo' | 'pageSize' | 'wrapper' | 'modelId' | 'model'>;
  'vx-rofa-getByIdForSeller': Fields<'id'>;
  'vx-rofa-getListBuyerCouponsForSeller': Fields<'custId' | 'pageNo' | 'pageSize' | 'flags'>;
  'vx-rofa-getStatisticBuyerCouponsForSeller': Fields<'custId' | 'flags'>;
  'vx-rofa-giveCoupsPlan': Open;
  'vx-rofa-grantCoups': Fields<'coupId' | 'num' | 'vipIds' | 'custIds'>;
  'vx-rofa-grantCoupsV2': {
    /**
     * Recipients can be described in two ways in this form: through selectAll, by conditions, or
     * through list, one by one. Neither excludes the other in the type. excludeIds stands beside
     * selectParam and not among the conditions, so code that looks only at jsonParam knows nothing
     * of the exclusions and has to be given them separately.
     */
    selectAll?: Fields<'selectPath' | 'excludeIds'> & {
      /**
       * This level wraps the conditions: they are not here but one step further down, in
       * jsonParam. The full path is selectAll?.selectParam?.jsonParam, and each of the three steps
       * can be missing. Reading a condition such as rank directly from selectParam does not
       * compile, since it knows only apiKey and jsonParam.
       */
      selectParam?: Fields<'apiKey'> & {
        /**
         * Despite its name, this is typed as an object and not as JSON text, so its fields are
         * read directly without parsing. The eighteen names are exactly those of
         * vx-mdm-listCustForCouponV2, so the filter of that list can be taken over whole. It then
         * brings pageNo and pageSize with it: a reader that passes the object on unchanged also
         * passes on the page, which narrows the selection to that page if the query honours it.
         */
        jsonParam?: Fields<
          | 'couponId'
          | 'flag'
          | 'searchToken'
          | 'haveCoupon'
          | 'pageNo'
          | 'pageSize'
          | 'rank'
          | 'svipId'
          | 'nextBirthdayGte'
          | 'nextBirthdayLte'
          | 'unConsumeDaysGte'
          | 'lastDateNull'
          | 'scoreGte'
          | 'scoreLte'
          | 'balanceGte'
          | 'balanceLte'
          | 'customerLabel'
          | 'haveCard'
        >;
      };
    };
    /**
     * Every entry names its own customer, coupon and number, so one form can mix different
     * coupons. vx-rofa-grantCoups instead gives one coupId and one num for all of its custIds: the
     * equivalent of coupId 5, num 2 and custIds [11, 12] is two entries here, each with couponId 5
     * and num 2. Note the change from coupId to couponId. The same customer may occur in more than
     * one entry.
     */
    list?: Fields<'custId' | 'couponId' | 'num'>[];
  };
  'vx-rofa-hasTodo': Open;
  'vx-rofa-loadAItoragePreData': Fields<'id'>;
  'vx-rofa-loadOrcStoragePreData': Fields<'docId'>;
  'vx-rofa-loadOrderDetail': Fields<'id' | 'isPend' | 'wrapper'>;
  'vx-rofa-loadOrderDetails': Fields<'id' | 'isPend' | 'wrapper'>;
  'vx-rofa-loadPurOrderBills': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'searchToken'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopId'
    | 'hashKey'
    | 'billNo'
    | 'tenantSpuId'
    | 'compId'
    | 'ownerId'
    | 'doneFlag'
    | 'flag'
    | 'ids'
    | 'createdDateGte'
    | 'createdDateLte'
  >;
  'vx-rofa-loadPurOrderDetail': Fields<'id' | 'isPend' | 'wrapper'>;
  'vx-rofa-loadPurchaseDetailBill': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'showStock'
    | 'searchToken'
    | 'proDateGte'
    | 'proDateLte'
    | 'classIds'
    | 'classId'
    | 'brandId'
    | 'typeId'
    | 'shopId'
    | 'compId'
    | 'season'
    | 'ownerId'
    | 'numGt'
    | 'numLt'
    | 'createdDateGte'
    | 'createdDateLte'
  >;
  'vx-rofa-loadPurchaseOrderDetails': Fields<'id' | 'isPend' | 'wrapper'>;
  'vx-rofa-loadPurchaseUnDeliveryData': Fields<'id' | 'isPend' | 'wrapper'>;
  'vx-rofa-loadSalesNumAndRep': Fields<'tenantSpuIds' | 'compId' | 'excludeBillId'>;
  'vx-rofa-loadSeleDetailBill': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'compId'
    | 'proDateGte'
    | 'proDateLte'
    | 'searchToken'
    | 'typeId'
    | 'shopId'
    | 'ownerId'
    | 'isSale'
    | 'isRefund'
    | 'orGift'
    | 'isSpecial'
    | 'suppId'
    | 'season'
    | 'classId'
    | 'classIds'
  >;
  'vx-rofa-loadSharePurchaseBillInfo': Fields<'id'>;
  'vx-rofa-loadUnDeliveryData': Fields<'orderId' | 'wrapper'>;
  'vx-rofa-market-getShowBossPersonaData': Open;
  'vx-rofa-market-home': Open;
  'vx-rofa-merchant-acctFlow': Open;
  'vx-rofa-message-findMsgList': Fields<'tagOneIn' | 'bizType' | 'pageNo' | 'pageSize' | 'wrapper'>;
  'vx-rofa-message-getMessageById': Open;
  'vx-rofa-message-getUnreadMsgCount': Fields<'tagOneIn'>;
  'vx-rofa-message-makeMsg2Read': Fields<'msgIds' | 'msgId'>;
  'vx-rofa-msg-popupMsg': Open;
  'vx-rofa-need-upgrade': Open;
  'vx-rofa-needGenAIDesc': Fields<'id' | 'billType'>;
  'vx-rofa-ocrTicket-delete': Open;
  'vx-rofa-ocrTicket-labelExistSpu': Open;
  'vx-rofa-ocrTicket-list': Open;
  'vx-rofa-ocrTicket-save': Open;
  'vx-rofa-operations-assistant-getStrategy': Fields<'operationType'>;
  'vx-rofa-operations-assistant-msgCenter': Open;
  'vx-rofa-orderCancellation': Fields<'id' | 'isPend' | 'returnUsedCoupons' | 'deleteGrantCoupons'>;
  'vx-rofa-orderDone': Fields<'id' | 'isPend'>;
  'vx-rofa-orderStorage': Fields<'main' | 'details'>;
  'vx-rofa-payNotifyConfig': Open;
  'vx-rofa-payNotifyConfig-save': Fields<
    'notifyFlag' | 'payFlowQry' | 'payFlowQryPreMinutes' | 'staffIds'
  >;
  'vx-rofa-purchaseOrderCancellation': Fields<'id' | 'isPend'>;
  'vx-rofa-purchaseOrderDone': Fields<'id' | 'isPend'>;
  'vx-rofa-recalculationRofaScore': Open;
  'vx-rofa-rechargeCoupsPlan': Open;
  'vx-rofa-rechargeCoupsPlan-apply': Fields<'money' | 'proDate' | 'pageSize'>;
  'vx-rofa-rechargeCoupsPlan-disable': Fields<'id'>;
  'vx-rofa-rechargeCoupsPlan-enable': Fields<'id'>;
  'vx-rofa-rechargeCoupsPlan-save': Fields<'id' | 'shopId' | 'shopIds'> & {
    /**
     * The rules have the same build as in vx-rofa-billedCoupsPlan-save, so one function can read
     * both. The forms around them differ: that one also has includeSpecial, which cannot be read
     * here. A rule without coupons is valid and gives undefined for them, so loop over
     * rule.coupons only with a fallback.
     */
    rules?: (Fields<'treshold'> & { coupons?: Fields<'id' | 'num' | 'caption'>[] })[];
  };
  'vx-rofa-referral-listReferrer': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'searchToken'
    | 'proDateGte'
    | 'proDateLte'
    | 'orderBy'
    | 'orderByDesc'
  >;
  'vx-rofa-referral-listRewards': Fields<'pageNo' | 'pageSize' | 'wrapper'>;
  'vx-rofa-referral-rewardConfig-get': Open;
  'vx-rofa-referral-rewardConfig-save': Open;
  'vx-rofa-referral-stat': Open;
  'vx-rofa-report-shop-permissions-audit': Fields<'chainUniCode'> & {
    /**
     * The chain is named once by chainUniCode on the form, while each entry brings a shop and its
     * own auditResult, so shops in one form can have different results. As auditResult is
     * optional, an entry without it is valid, and a reader should keep apart a missing result and
     * a negative one. Further fields of an entry come through Open as any.
     */
    items?: (Fields<'shopId' | 'auditResult'> & Open)[];
  } & Open;
  'vx-rofa-report-shop-permissions-reportNameList': Open;
  'vx-rofa-rollBackCheckPlan': Fields<'id'>;
  'vx-rofa-sales-bill-accountPaySum': Fields<
    | 'wrapper'
    | 'compId'
    | 'orderBy'
    | 'flag'
    | 'shopId'
    | 'searchToken'
    | 'proDateGte'
    | 'proDateLte'
    | 'createdDateGte'
    | 'createdDateLte'
    | 'ownerId'
    | 'accountId'
    | 'printFlag'
    | 'onlinePayFlagIn'
    | 'srcType'
    | 'srcTypeIn'
  >;
  'vx-rofa-sales-bill-list': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'compId'
    | 'orderBy'
    | 'flag'
    | 'shopId'
    | 'searchToken'
    | 'proDateGte'
    | 'proDateLte'
    | 'createdDateGte'
    | 'createdDateLte'
    | 'ownerId'
    | 'accountId'
    | 'printFlag'
    | 'onlinePayFlagIn'
    | 'srcType'
    | 'srcTypeIn'
    | 'hasOnlinePay'
    | 'hasAliOnlinePay'
    | 'hasWxOnlinePay'
    | 'billSubType'
    | 'billNo'
    | 'tenantSpuId'
    | 'ids'
    | 'deliverFlagIn'
    | 'deliverFlags'
    | 'verifyFlag'
    | 'createdBy'
    | 'onlinePay'
  >;
  'vx-rofa-sales-order-list': Fields<
    | 'pageNo'
    | 'pageSize'
    | 'wrapper'
    | 'orderBy'
    | 'searchToken'
    | 'proDateGte'
    | 'proDateLte'
    | 'shopId'
    | 'billNo'
    | 'tenantSpuId'
    | 'compId'
    | 'ownerId'
    | 'doneFlagIn'
    | 'flag'
    | 'createdDateGte'
    | 'createdDateLte'
  >;
  'vx-rofa-salesBillDetail-getSkuLastPrice': Fields<'tenantSpuIds' | 'compId'>;
  'vx-rofa-salesbill-checkMisPayFlag': Fields<'billId'>;
  'vx-rofa-salesbill-launchMisOnlinePay': Fields<
    'billId' | 'payCode' | 'deviceModel' | 'deviceSn' | 'deviceId' | 'longitude' | 'latitude'
  >;
  'vx-rofa-salesbill-refound': Fields<'billId' | 'finIoId'>;
  'vx-rofa-saveBill': Fields<
    'returnToOriginal' | 'returnToAccounts' | 'securityCode' | 'backExpireDaysAffirm'
  > & {
    /**
     * Eight names are listed, and others reach the code through Open. rem and ownerId, for
     * instance, are listed in the main of vx-act-billedCashPlan-apply but not here; reading them
     * compiles in both places. securityCode and the fields about returning money are not part of
     * main but stand at the top of the form, so a function that receives main alone cannot see
     * them.
     */
    main?: Fields<
      | 'hashKey'
      | 'compId'
      | 'shopId'
      | 'proDate'
      | 'totalNum'
      | 'totalMoney'
      | 'srcType'
      | 'relBillId'
    > &
      Open;
    /**
     * Lines are Open here, whereas vx-act-billedCashPlan-apply closes them to the same twenty
     * names and vxCaption. Code written for these lines may therefore fail to compile against the
     * other form when it reads an extra name. relBillDetId on a line and relBillId in main are
     * separate fields, and the type does not demand one when the other is set. Nor does it relate
     * money to num and realPrice, or the sum of the lines to totalMoney in main.
     */
    details?: (Fields<
      | 'relBillDetId'
      | 'tenantSpuId'
      | 'colorId'
      | 'sizeId'
      | 'num'
      | 'price'
      | 'realPrice'
      | 'money'
      | 'unit'
      | 'rem'
      | 'providerName'
      | 'repFlag'
      | 'spuCode'
      | 'typeId'
      | 'orderNum'
      | 'orderDeliverNum'
      | 'currDeliverNum'
      | 'unDeliveryNum'
      | 'stockNum'
      | 'shopSpuFlag'
    > & { vxCaption?: Open } & Open)[];
    /**
     * accountId and payFlag occur at two levels: once on the entry itself and once in vxCaption.
     * entry.accountId and entry.vxCaption?.accountId are different values, and mixing them up
     * compiles without complaint because both are any. vxCaption is optional, so code that takes a
     * text from it needs something to fall back on. Entries have no Open, so other names cannot be
     * read from them.
     */
    payways?: (Fields<
      | 'name'
      | 'typeId'
      | 'accountId'
      | 'money'
      | 'payFlag'
      | 'tallyType'
      | 'id'
      | 'title'
      | 'value'
      | 'editable'
      | 'type'
      | 'payMode'
    > & { vxCaption?: Fields<'accountId' | 'payFlag'> })[];
    /**
     * balance is listed next to the two verify names, while the fin of vx-act-billedCashPlan-apply
     * lists only those two. Both objects are Open, so the difference tells a reader what to expect
     * and does not change what compiles. Values are any: a balance sent as the text '10' passes as
     * well, and adding 5 to it gives '105', so convert before calculating.
     */
    fin?: Fields<'balance' | 'verifyBillIds' | 'verifyMoney'> & Open;
  } & Open;
  'vx-rofa-saveCheckBill': Fields<
    'invId' | 'unitId' | 'shopId' | 'deliver' | 'rem' | 'planId' | 'id' | 'billDetails'
  >;
  'vx-rofa-saveCheckPlan': Fields<
    | 'shopId'
    | 'unitId'
    | 'invId'
    | 'checkType'
    | 'spuClassIds'
    | 'spuBrandIds'
    | 'spuSuppIds'
    | 'spuSeasonIds'
  >;
  'vx-rofa-savePurchaseBill': Fields<
    | 'main'
    | 'details'
    | 'payways'
    | 'fin'
    | 'specials'
    | 'isPend'
    | 'paramSnapshot'
    | 'prices'
    | 'codeRepeatStrategy'
    | 'pendId'
  >;
  'vx-rofa-savePurchaseBillBatch': Fields<
    'fromIntelligentReplenishment' | 'fromIntelligentBack' | 'main' | 'details'
  >;
  'vx-rofa-savePurchaseOrder': Fields<
    'main' | 'details' | 'payways' | 'fin' | 'specials' | 'isPend'
  >;
  'vx-rofa-savePurchaseOrderBillBatch': Fields<'fromIntelligentReplenishment' | 'main' | 'details'>;
  'vx-rofa-saveSaleOrder': Fields<
    | 'main'
    | 'details'
    | 'payways'
    | 'fin'
    | 'specials'
    | 'giveCoupons'
    | 'giveBilledCash'
    | 'billedCashAmount'
    | 'backExpireDaysAffirm'
    | 'isPend'
    | 'useGiftPay'
  >;
  'vx-rofa-saveTransfersBill': Fields<
    | 'unitId'
    | 'shopId'
    | 'otherShopId'
    | 'bizDate'
    | 'deliver'
    | 'rem'
    | 'totalNum'
    | 'totalMoney'
    | 'billDetails'
    | 'id'
  >;
  'vx-rofa-serviceAccount-bind': Fields<'suppSn' | 'suppEpid' | 'suppId'>;
  'vx-rofa-serviceAccount-getTraceInfo': Open;
  'vx-rofa-simulateBirthdayGrantCoup': Fields<
    | 'id'
    | 'shopId'
    | 'shopIds'
    | 'triggerTime'
    | 'triggerTimeUnit'
    | 'triggerKind'
    | 'eventPeriodUnit'
  > & { execs?: Fields<'num' | 'id' | 'caption'>[] };
  'vx-rofa-simulateMemberRegisterGrantCoup': Fields<'id' | 'shopId' | 'shopIds'> & {
    /**
     * Entries have num, id and caption, just like the execs of vx-rofa-simulateBirthdayGrantCoup
     * and the coupons in the rules of vx-rofa-billedCoupsPlan-save. They hang directly on the form
     * with no treshold around them, so they apply to it as one flat list. id exists at two levels:
     * on the form and on each entry.
     */
    execs?: Fields<'num' | 'id' | 'caption'>[];
  };
  'vx-rofa-storedPayCaptcha-send': Fields<'mobile'>;
  'vx-rofa-svip-available': Open;
  'vx-rofa-svip-getFull': Fields<'id' | 'wrapper'>;
  'vx-rofa-svip-list': Fields<'pageNum' | 'pageSize'>;
  'vx-rofa-svip-save': Fields<'name' | 'effectiveMonths' | 'price' | 'rem'> & {
    /**
     * The plain benefits are single values, while coupons are a list one level deeper, so the two
     * need different handling. Each of them can be missing on its own, and a score of 0 is not the
     * same as no score: a truthiness test would treat both alike. The object is closed, so a new
     * kind of benefit has to be listed here before it can be read.
     */
    benefits?: Fields<'discount' | 'score' | 'giftMoney'> & {
      /**
       * The coupon is named by couponId here, whereas the coupons in the rules of
       * vx-rofa-rechargeCoupsPlan-save use id and also have a caption. A function written for
       * those entries cannot be used unchanged: entry.id does not compile for these, so map
       * couponId to id first if both should share it.
       */
      coupons?: Fields<'couponId' | 'num'>[];
    };
  };
  'vx-rofa-svipBill-checkMisPayFlag': Fields<'billId'>;
  'vx-rofa-svipBill-launchMisOnlinePay': Fields<
    'billId' | 'payCode' | 'deviceModel' | 'deviceSn' | 'deviceId' | 'longitude' | 'latitude'
  >;
  'vx-rofa-svipBill-saveBill': {
    /**
     * The purchase stands wholly in main, which has svipId, price and money, and this form has no
     * details. The key is hashkey, all in small letters, while vx-rofa-saveBill writes hashKey.
     * Names are case-sensitive and main is closed, so reading main.hashKey does not compile, and a
     * helper shared by the two forms has to be told which spelling to look for.
     */
    main?: Fields<
      'compId' | 'svipId' | 'shopId' | 'ownerId' | 'price' | 'money' | 'rem' | 'hashkey'
    >;
    /**
     * Only balance can be read, since this fin lists neither verifyBillIds nor verifyMoney and has
     * no Open, unlike the one in vx-rofa-saveBill. A helper that reads those names from a bill's
     * fin will not compile when it is given this type directly.
     */
    fin?: Fields<'balance'>;
    /**
     * These five names are a subset of the twelve in the payways of vx-rofa-saveBill, so code that
     * uses only them can handle both. Several entries may share the same accountId, and the type
     * does not compare the sum of their money with money in main: entries of 60 and 30 beside a
     * main.money of 100 are valid here.
     */
    payways?: Fields<'typeId' | 'accountId' | 'money' | 'payFlag' | 'tallyType'>[];
  };
  'vx-rofa-ticketAlbum-getById': Fields<'id' | 'wrapper'>;
  'vx-rofa-ticketAlbum-list': Open;
  'vx-rofa-ticketAlbum-save': Fields<
    'id' | 'docId' | 'rem' | 'suppId' | 'totalNum' | 'totalMoney' | 'flag'
  >;
  'vx-rofa-ticketBrief-count': Open;
  'vx-rofa-ticketBrief-getTicketFullV2': Fields<'_sec_keyVer' | '_sec_token'>;
  'vx-rofa-ticketBrief-list': Fields<
    | 'createdDateGte'
    | 'createdDateLte'
    | 'prodateGte'
    | 'prodateLte'
    | 'searchToken'
    | 'searchKey'
    | 'doneFlag'
    | 'ignoreTicketAlbum'
    | 'pageNo'
    | 'pageSize'
  >;
  'vx-rofa-timesCardRecharge-saveBill': {
    /**
     * The total is totalMoney here and not money as in the main of vx-rofa-svipBill-saveBill,
     * because what is bought stands in details. The date proDate is listed here but missing there.
     * hashkey is spelled in small letters in both. main is closed, so names from the Open main of
     * vx-rofa-saveBill cannot be read without listing them.
     */
    main?: Fields<'hashkey' | 'compId' | 'proDate' | 'totalMoney' | 'ownerId' | 'shopId' | 'rem'>;
    /**
     * Each line names a timesCardId and has its own price, num and money. The type does not tie
     * these together: price 50, num 2 and money 90 is accepted, so a reader that needs money to
     * equal price times num has to compare them itself. The same timesCardId may stand on several
     * lines, which matters to code that collects lines by card.
     */
    details?: Fields<'timesCardId' | 'price' | 'num' | 'money'>[];
    /**
     * As in vx-rofa-svipBill-saveBill, balance is the single name available. fin as a whole may be
     * absent, so fin?.balance is undefined both when the object is missing and when it is there
     * without a balance. Check fin itself if the two cases must be told apart.
     */
    fin?: Fields<'balance'>;
    /**
     * The five names equal those in the payways of vx-rofa-svipBill-saveBill, so the two forms can
     * share their handling of payments. The total to compare with differs, though: it is
     * main.totalMoney here and main.money there. An empty list is valid by type, and its sum is 0.
     */
    payways?: Fields<'typeId' | 'accountId' | 'money' | 'payFlag' | 'tallyType'>[];
  };
  'vx-rofa-todo-list': Open;
  'vx-rofa-touchSticker-bind': Open;
  'vx-rofa-touchSticker-get': Fields<'code'>;
  'vx-rofa-touchSticker-list': Open;
  'vx-rofa-trend-diary': Fields<'now' | 'timeKind' | 'trendKind' | 'shopIds'>;
  'vx-rofa-updateBeginnerTaskProgress': {
    /**
     * deviceNo is part of each entry and not of the form, so one call can report on several
     * devices, whereas vx-rofa-getBeginnerTasks takes a single deviceNo. Within the list, deviceNo
     * and taskItemCode together tell entries apart: the same taskItemCode under two devices makes
     * two entries. The type does not rule out repeats of a pair, so a reader that keeps one state
     * per task has to decide which entry counts.
     */
    list?: Fields<'deviceNo' | 'taskItemCode' | 'state' | 'completeSource' | 'hideCard'>[];
  };
  'vx-rofa-viceScanPayFlow': Fields<'pageNo' | 'pageSize' | 'wrapper'>;
  'vx-rofa-viprecharge-checkMisPayFlag': Fields<'billId'>;
  'vx-rofa-viprecharge-launchMisOnlinePay': Fields<
    'billId' | 'payCode' | 'deviceModel' | 'deviceSn' | 'deviceId' | 'longitude' | 'latitude'
  >;
  'vx-rofa-viprecharge-refound': Fields<'billId' | 'finIoId'>;
  'vx-rofa-xin-parseTicketLite': Fields<'bizDocId'>;
  'vx-score-expire-manual': Fields<'shopId' | 'shopIds'>;
  'vx-score-rule-salesBillProduceScoreFact-getRuleToMeta': Open;
  'vx-score-rule-scoreRule-getRuleToMeta': Open;
  'vx-score-rule-scoreRule-saveRuleFromMeta': Fields<'domainKind' | 'money' | 'score'>;
  'vx-score-scoreAcctFlow-listByFlowCust': Fields<
    | 'wrapper'
    | 'traderKind'
    | 'traderId'
    | 'proDateGte'
    | 'proDateLte'
    | 'bizTypeIn'
    | 'shopId'
    | 'pageNo'
    | 'pageSize'
  >;
  'vx-ss-mall-cust-create': Open;
  'vx-ss-mall-cust-detail': Open;
  'vx-ss-mall-cust-list': Open;
  'vx-ss-mall-oper-del': Fields<'id'>;
  'vx-ss-mall-oper-list': Fields<'pageSize' | 'shopId' | 'wrapper'>;
  'vx-ss-mall-oper-save': Fields<'ids'>;
  'vx-ss-mall-trustLoginMall': Open;
  'vx-trade-pendBill-findPendSimpleBill': Fields<'pageSize' | 'compId' | 'shopId' | 'flag'>;
  'vx-trade-purBill-findBill': Fields<
    | 'wrapper'
    | 'hashKey'
    | 'shopId'
    | 'proDateGte'
    | 'proDateLte'
    | 'pageNo'
    | 'pageSize'
    | 'billSubType'
    | 'billNo'
    | 'tenantSpuId'
    | 'ids'
    | 'searchToken'
    | 'compId'
    | 'ownerId'
    | 'flag'
    | 'orderBy'
    | 'createdDateGte'
    | 'createdDateLte'
    | 'printFlag'
    | 'numNotNull'
  >;
  'vx-ui-selfView-getRofaSelfView': Fields<'menuId' | 'viewType' | 'userId' | 'defineType'>;
  'vx-vas-act-actOpenFlag': Open;
  'vx-vas-manage-getMerchant': Open;
}
