/** The fields of each kind of records: code that names another one doesn't compile. */
export const recordFields = {
  account:
    'acctNo acctType bankingName chanId defaultFlag hashKey name onlineFlag payCap printFlag rem showOrder',
  achieveGoal: 'months userId year',
  activity:
    'actName actType endDate execVal groupValueLimit num price ruleType shopIds spuList spuRange startDate',
  activityTerms: 'actId actVer terms',
  askBill: 'billDetails billNo bizDate deliver deliverNum doneFlag rem targetShopId totalNum',
  assistantConversation:
    'archived conversation lastActiveAt preview startedAt title turnCount userId',
  assistantMessage: 'at cards conversation key localId role text userId vote',
  attendance: 'attendeeId bizDate inTime outTime phones',
  attendanceRule: 'begin end since',
  attendee: 'listedDate nickName rem staffId',
  authorization: 'account shopIds special staffId',
  autoMultiPoints: 'days effectDayType kind scoreTimes type',
  bankContract: 'bankAccountNo bankName ownAccountId status token',
  beginnerTask: 'code hideCard state userId',
  billChange: 'details main model modelId payways typeId',
  blankSticker: 'code ownerType',
  cardTemplate:
    'appId logoDocId looks modelDocId modelId setting shopName subMchAuditFlag wxAuditFlag',
  cardVisitor: 'cardNo custId isUnnamed mobile nickName numberOf vipId wasMember',
  cashBackRule: 'execVal includeGiftPay roundMode shopIds spuList spuRange',
  chainAskBill:
    'askDate askFlag billNo compId details distBillId distBillNo otherShopId otherUnitId ownerId rem sentNum side suppId totalNum twinId type',
  chainReplen:
    'askBillId bizDate code colorId colorName docId name planDays proposalNum sizeId sizeName stockNum suppId tenantSpuId turnChainAskBill type',
  chainTransfer:
    'billDetails billNo bizDate chainUnitId inOutFlag inShopId inShopName outShopId outShopName ownerId printFlag receivedDate rem side totalMoney totalNum twinId',
  checkBill: 'billNo changedBy clearOutFlag deliver planId proDate profitLose rem totalNum',
  checkPlan:
    'billNo bizDate checkType copyOf diffNum hasDiff proDate rem spuBrandIds spuClassIds spuSeasonIds spuSuppIds',
  cloudDevice: 'code deviceType name params',
  cloudDeviceState: 'code isOn setUpBy ssid',
  cloudPrinter: 'checkCode clientDeviceNo code connectTypeId printChannelId printerTypeId',
  codeTagSetting: 'templateId',
  codeTagTemplate: 'fields high name printCount width',
  coupon:
    'bizType cardType effectiveDate effectPeriodType execDto expiresDate getLimit grantNum groupValueLimit notice num receiveEffectPeriod receiveEffectPeriodUnit rem sendType shopIds spuInclude spuList spuRange title totalQuantity triggerKind triggerTime triggerTimeUnit',
  couponPlan:
    'eventPeriodUnit execs includeSpecial planKind ratio roundMode rules shopIds triggerKind triggerTime triggerTimeUnit',
  custChange: 'bizType changes custId',
  custCoupon:
    'billNo coupId custId effectiveDate effectPeriodType execDto expiresDate givenBillId groupValueLimit isTakenBack occasion receiveChannel receiveEffectPeriod receiveEffectPeriodUnit remindedDate shopIds spuRange title usedBillId usedMoney',
  custLabel: 'labelName',
  customerCrowd: 'criteria name',
  distributor: 'distShopId distUnitId name parentId',
  dres_shop_sku:
    'colorId discount inShops purPrice sizeId stdprice1 stdprice2 stdprice3 stdprice4 stdprice5 tenantSpuId',
  dres_style:
    'arrivalTime barCode brandId broughtBy chainSpuId classId code codepy colorIds corrections coverUrl discount docId execStdId firstKey gbCode gradeId imgTxt inShops inspecterId invWarnMax invWarnMin isMallSpu isPublic liningId marketDate name originId otherOrigins priceBySku purPrice rem safetyCatId saleCycle saleEndDate season servClass servFlag sizeIds special spuGroups spuProps stdprice1 stdprice2 stdprice3 stdprice4 stdprice5 stoppedInVer styleId suppId suppSpuId tagPrice tenantSpuId unit videoId videoUrl year',
  dres_style_class: 'calcPriceConfig hasChild level name namePy parentId rem showOrder stoppedWith',
  dres_style_detail: 'barcode colorId inShops invWarningLower invWarningUpper sizeId tenantSpuId',
  expense:
    'accountId backNum billNo catId compId depositUsed docId due form giftPaid grouponPaid hashKey kind laterMoney ownerId ownerIds payMoney prepaid proDate rem salesNum score scoreTimes scoreTimesFlag srcType storedPaid totalMoney totalNum usedScore verified',
  familyMember:
    'avatar birthday birthLunarFlag birthMd bodyBust bodyHeight bodyHips bodyWaistline bodyWeight custId extProps footSizeId gender name relation rem',
  feedback: 'content module',
  followUp: 'content custId docIds staffId type',
  goodsAdjust:
    'execResult propName purPrice rowsId stdprice1 stdprice2 stdprice3 stdprice4 stdprice5 typeid val',
  goodsAdjustRows: 'rows',
  goodsSync: 'rowsId shopIds totalNum',
  goodsSyncRows: 'rows',
  grouponCoupon: 'code count dealMarketPrice title',
  hr_staff:
    'code extProps latitude longitude mobile namePy nickName rem roleCodes roleIds userName',
  income:
    'accountId backNum billNo catId compId depositUsed docId due form giftPaid grouponPaid hashKey kind laterMoney ownerId ownerIds payMoney prepaid proDate rem salesNum score scoreTimes scoreTimesFlag srcType storedPaid totalMoney totalNum usedScore verified',
  invitation: 'isAccepted upUnitId',
  joinRequest: 'rofaName shops upUnitId',
  login: 'mobile password sessionLimit shopOrder',
  logistics: 'code name remark telephone',
  longWork: 'after jobType',
  mallOperator: 'staffId',
  mallPriceMap: 'addition localPriceTypeId mallPriceTypeId mallPriceTypeName percentage pricedec',
  merchant: 'reason shopIds state stepCapability subMchData',
  message:
    'bizType body content isMkt linkUrl proDate readFlag staffId tagOne title token umKey userId',
  multiPoints: 'actName endDate ruleValue startDate',
  ocrTicket: 'barcode billId docId isOrder kind link purBillId reason state type',
  offeredCard: 'price servGoods times title',
  onlinePay: 'accountId billId money neverPays polls wallet',
  order:
    'backNum billNo compId deliverNum depositUsed diffNum discount doneFlag due expectDate favorMoney form giftPaid grouponPaid hashKey kind laterMoney notProduceScore otherCost ownerId ownerIds payMoney prepaid priceType printFlag proDate rem salesNum score scoreless scoreTimes scoreTimesFlag srcType storedPaid terms totalMoney totalNum usedScore verified',
  outsideWork: 'due recordId what',
  param: 'code owner ownerId val',
  parcel:
    'billId billNo buyerUnitId logisCompName productName providerId providerName quantity receiverAddress receiverArea receiverCity receiverMobile receiverName receiverPhone receiverProvince relBillId senderAddress senderArea senderCity senderMobile senderName senderProvince traces waybillNo weight',
  payApplication:
    'addr areaCode bankCard cityCode commTel contact identityBack identityFront identityNo identityNoValidity isCiticAcct licence licenceNo licenceNoValidity mchName provCode reason settleAcct settleAcctName settleBankAllName settleBankCode shopFront shopInside status taxLicense',
  pend: 'billKind billNo compId details discount doneBy expectDate favorMoney firstKey form hashKey isPend notProduceScore otherCost ownerId ownerIds priceType proDate relBillId rem srcType totalMoney totalNum usedScore',
  popupMessage: 'alertRules effectiveDateEnd msg msgType',
  printSetting: 'printBillType settings',
  printTemplate:
    'checkCode clientDeviceNo code connectTypeId hideUsers params printChannelId printCount printerTypeId scene',
  purchase:
    'backNum billNo chainUniCode compId costsFilled depositUsed distBillVer due favorMoney form giftPaid grouponPaid hashKey kind laterMoney matchKey otherCost ownerId ownerIds partnerBillId partnerBillNo payMoney prepaid printFlag proDate relBillId relBillNo relBillVer rem salesNum score scoreTimes scoreTimesFlag srcType storedPaid totalMoney totalNum usedScore verified',
  purchaseOrder:
    'backNum billNo compId deliverNum depositUsed diffNum doneFlag due favorMoney form giftPaid grouponPaid hashKey kind laterMoney otherCost ownerId ownerIds partnerBillId payMoney prepaid printFlag proDate rem salesNum score scoreTimes scoreTimesFlag srcType storedPaid totalMoney totalNum usedScore verified',
  receiptDone: 'billId billVer goodsMoney newStyles purBillId sent',
  receiptSupp: 'logoDocId sn suppShopAddr suppShopName',
  receiverAddress: 'city contactName contactPhone custId detailAddress district isDefault province',
  recharge:
    'backNum billNo compId couponMoney depositUsed due form giftPaid giftsLess giftsMoney giftsScore grouponPaid hashKey isFixedMoney kind laterMoney ownerId ownerIds paidDebt payMoney prepaid printFlag proDate rechargeEventId rechargeMoney relBillId rem salesNum score scoreLess scoreless scoreTerms scoreTimes scoreTimesFlag srcType storedPaid totalMoney totalNum usedScore verified',
  rechargeRule: 'execVal roundMode',
  referralReward:
    'billNo couponNum coupons couponsTaken custId giftMoney issueDate key rechargeId referrerId relBillId rule score',
  reportRequest: 'allowed chainName chainUniCode shopIds',
  requisition:
    'actualTotalMoveNum askFlag billNo chainUnitId details moveOutBillNo ownerId proDate rem shopName side source targetShopId targetShopName totalAskNum twinId',
  role: 'code cols funcs name sysFlag',
  sale: 'actMoney agreedMoney backNum billNo cashTaken cashTakenFrom cashTerms compId coupMoney couponsBack couponShares couponsTaken couponTerms creditPaid debtsThen depositUsed discount due dueAlone favorMoney form giftPaid handedOut grouponPaid hashKey hasTimesCardDeduction inParcel kind lapsed laterMoney logisFlag logisNo mainDiscount notProduceScore offers otherCost ownerId ownerIds paidDebt payMoney prepaid priceType printFlag proDate relBillId relBillNo relBillVer rem salesNum score scoreless scoreMoney scoreShares scoreTerms scoreTimes scoreTimesFlag settledAs srcType storedPaid takenBack terms timesCardDeductionMoney timesCardDeductionNum timesCardId totalMoney totalNum usedScore verified verifiedBy vouchersBack',
  sc_dict:
    'accode bizCode codeName codeValue isDefault namepy parentCode props rem rgb rootId showOrder typeId',
  sc_org_supp:
    'address birthMd calcPriceConfig code fileId joinedShops name namePy nameShort openId rem remark stoppedShops targetSn targetUnitId telephone traderKind',
  sc_user_cust:
    'address avatar birthday birthLunarFlag birthMd bodyBust bodyHeight bodyHips bodyWaistline bodyWeight buyerShopId buyerUnitId cardNo code discount ebUserShopId extProps followUpDate footSizeId gender joinedShops joinedTo labelIds levelSince memberCode mobile namePy omcFlag priceType rank referredDate referrerId rem rise staffIds stoppedShops traderKind typeId userName vipFlag vipId',
  scoreChange: 'bizType custId endedBefore proDate rem score',
  scoreRule: 'domainKind money score',
  seasonalMove: 'bizType proDate totalNum',
  secondKill: 'endDate execNum limitFlag limitNum spuId startDate stockNum',
  setting: 'code value',
  share: 'couponId shareId',
  sharedPurchase: 'billId showsMoney showsSupplier token',
  shop: 'annualRent attendanceKey cardId detailAddr fileId logoFileId mobile name namePy nameShort shopArea showOrder spuGroups telephone timeZone',
  shopQrcode: 'docId qrContent rem',
  shortcut: 'ids userId',
  smsAccount: 'balance gift remindedDate',
  smsChange: 'balance num reason',
  smsConfig: 'greeting greetsBirthdays remindsOfCoupons sign',
  smsOrder: 'count money productId token',
  smsSent: 'content custIds num planDate',
  smsTemplate: 'catId content',
  specialGoods: 'code name negative scoreCount',
  spuGroup: 'name',
  stickerOrder: 'address mobile name',
  stockAdjust: 'bizType details',
  subMerchant:
    'agreementDocId cardId operatorDocId primaryCategoryId protocolDocId rem remImgs secondaryCategoryId',
  supplierPayment:
    'backNum billNo compId depositUsed due form giftPaid grouponPaid kind laterMoney ownerId ownerIds payMoney prepaid printFlag proDate rem salesNum score scoreTimes scoreTimesFlag srcType storedPaid totalMoney totalNum usedScore verified',
  svip: 'benefits effectiveMonths name price rem',
  svipBill:
    'backNum benefits billNo compId depositUsed due effectiveMonths form giftPaid grouponPaid hashKey kind laterMoney ownerId ownerIds payMoney prepaid price proDate rem salesNum score scoreless scoreTimes scoreTimesFlag srcType storedPaid svipFrom svipId svipName svipTo totalMoney totalNum usedScore verified',
  tagTemplate:
    'contrast defaultFlag fields high leftSize lineMarginBottom marginTop name printCount printCountByStockNum speed width',
  task: 'bizType endDate fileUrl jobType progress startDate state title',
  ticketAlbum: 'docId rem suppId totalMoney totalNum',
  ticketPicture: 'barcode billId codes docId',
  timesCard:
    'backNum billNo compId depositUsed due form giftPaid grouponPaid hashKey kind laterMoney offeredId ownerId ownerIds payMoney prepaid price printFlag proDate rem salesNum score scoreless scoreTimes scoreTimesFlag servGoods srcType storedPaid title totalMoney totalNum totalTimes usedScore verified',
  topUp: 'askedOn isBoss refund request token',
  touchSticker: 'code funcs name ownerType subTitle',
  transfer:
    'answered billDetails billNo bizDate deliver otherShopId printFlag receivedDate receiver rem sentNum srcType totalMoney totalNum',
  tryOn: 'custId likedFlag shareId tenantSpuId',
  tryOnCredit: 'num order',
  tryOnShare:
    'maxFittingCount maxFittingCountPerCustomer shareId showAddToCartFlag showPriceFlag tenantSpuIds',
  unit: 'commonIndustry connectKey currency isOwn language name supplies tenantId uniCode',
  upstream: 'chainOrgId chainUniCode name shopIds suppId type upUniCode upUnitId',
  verifyGoods: 'barcode billId billType scanNum',
  wechatApp: 'appId name',
  withdrawal:
    'accountId arrivedDate bankAccountNo bankName billNo money ownAccountId proDate state',
} as const;

export type Kind = keyof typeof recordFields;

/** The words of a text, as a type. */
export type Words<Text extends string, Found = never> = Text extends `${infer Word} ${infer Rest}`
  ? Words<Rest, Found | Word>
  : Found | Text;

export type FieldOf<K extends Kind> = Words<(typeof recordFields)[K]>;
