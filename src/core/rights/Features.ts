/**
 * Turns one flat list of rows into a tree of headings and functions, a table of codes by area and
 * operation, and a lookup from code to name. A single loop fills all three when the module loads,
 * and the tree and the lookup share the same node objects. The hierarchy comes from the codes
 * themselves: '401-10-20' stands under '401-10', which stands under '401'. A heading must
 * therefore come before the rows beneath it. The types are computed from the literal rows, so a
 * key added there is known to the compiler as `Features.area.operation` without further work.
 */
type Row = readonly [code: string, name: string, key?: string];

/**
 * Every function that a position can be granted: the server's code, its name in the catalogue, and
 * the area and operation under which the application asks for it. Rows without a key are headings.
 */
const ROWS = [
  ['401', '销售'],
  ['401-10', '销售单'],
  ['401-10-10', '查看销售单', 'sale.query'],
  ['401-10-20', '新增销售单', 'sale.add'],
  ['401-10-30', '修改销售单', 'sale.update'],
  ['401-10-40', '作废销售单', 'sale.invalidate'],
  ['401-10-50', '退款', 'sale.refund'],
  ['401-10-60', '添加赠品', 'sale.addGift'],
  ['401-10-70', '修改售价', 'sale.modifyPrice'],
  ['401-10-80', '抹零', 'sale.wipeZero'],
  ['401-10-90', '控制本单积分', 'sale.genScore'],
  ['401-20', '销售订单'],
  ['401-20-10', '修改销售订单', 'saleOrder.edit'],
  ['401-20-20', '销售订单发货', 'saleOrder.delivery'],
  ['401-20-30', '销售订单完成', 'saleOrder.done'],
  ['401-20-40', '作废销售订单', 'saleOrder.invalidate'],

  ['402', '采购'],
  ['402-10', '采购单'],
  ['402-10-10', '查看采购单', 'purchase.query'],
  ['402-10-20', '新增采购单', 'purchase.add'],
  ['402-10-30', '修改采购单', 'purchase.update'],
  ['402-10-40', '作废采购单', 'purchase.invalidate'],
  ['402-10-50', '分享采购单', 'purchase.purchaseShare'],
  ['402-10-60', '采购单修改记录', 'purchase.adjustRecord'],
  ['402-10-70', '扫码入库', 'purchase.storage'],
  ['402-10-80', '总部配货入库', 'purchase.chainSaleGoods'],
  ['402-20', '采购订单'],
  ['402-20-10', '新增采购订单', 'purchaseOrder.add'],
  ['402-20-20', '修改采购订单', 'purchaseOrder.edit'],
  ['402-20-30', '采购订单收货', 'purchaseOrder.delivery'],
  ['402-20-40', '采购订单完成', 'purchaseOrder.done'],
  ['402-20-50', '作废采购订单', 'purchaseOrder.invalidate'],

  ['403', '货品'],
  ['403-10', '货品管理'],
  ['403-10-10', '查看货品', 'goods.query'],
  ['403-10-20', '新增货品', 'goods.add'],
  ['403-10-30', '批量启用停用', 'goods.batchEnable'],
  ['403-10-40', '批量修改属性', 'goods.batchOperate'],
  ['403-10-50', '批量调价', 'goods.batchAdjustPrice'],
  ['403-10-60', '批量删除', 'goods.batchDel'],
  ['403-10-70', '修改库存', 'goods.modifyInv'],
  ['403-10-80', '编辑货品分类', 'goodsClass.edit'],
  ['403-20', '编辑货品资料'],
  ['403-20-10', '名称', 'goods.goodsEditName'],
  ['403-20-20', '款号', 'goods.goodsEditCode'],
  ['403-20-30', '采购价', 'goods.goodsEditPurPrice'],
  ['403-20-40', '吊牌价', 'goods.goodsEditTagPrice'],
  ['403-20-50', '折扣', 'goods.goodsEditDiscount'],
  ['403-20-60', '图片', 'goods.goodsEditVxDocCaptions'],
  ['403-20-70', '颜色尺码', 'goods.goodsEditSpec'],
  ['403-20-80', '条码', 'goods.goodsEditBarcodeGroup'],
  ['403-20-90', '上市日期', 'goods.goodsEditMarketDate'],
  ['403-20-100', '特价', 'goods.goodsEditSpecial'],
  ['403-20-110', '分类', 'goods.goodsEditClassId'],
  ['403-20-120', '售价1', 'goods.goodsEditStdprice1'],
  ['403-20-130', '售价2', 'goods.goodsEditStdprice2'],
  ['403-20-140', '售价3', 'goods.goodsEditStdprice3'],
  ['403-20-150', '售价4', 'goods.goodsEditStdprice4'],
  ['403-20-160', '售价5', 'goods.goodsEditStdprice5'],
  ['403-30', '查看售价'],
  ['403-30-10', '售价1', 'goods.stdprice1'],
  ['403-30-20', '售价2', 'goods.stdprice2'],
  ['403-30-30', '售价3', 'goods.stdprice3'],
  ['403-30-40', '售价4', 'goods.stdprice4'],
  ['403-30-50', '售价5', 'goods.stdprice5'],
  ['403-40', '货品统计'],
  ['403-40-10', '库存', 'goods.checkInv'],
  ['403-40-20', '客户统计', 'goods.statisticalCust'],
  ['403-40-30', '利润统计', 'goods.statisticalProfit'],
  ['403-40-40', '采购统计', 'goods.statisticalPurchase'],
  ['403-40-50', '销售统计', 'goods.statisticalSale'],
  ['403-40-60', '库存统计', 'goods.statisticalStock'],
  ['403-40-70', '调拨统计', 'goods.statisticalTransfer'],
  ['403-50', '标签模板'],
  ['403-50-10', '新增标签模板', 'tagPrint.add'],
  ['403-50-20', '修改标签模板', 'tagPrint.update'],

  ['411', '货品属性'],
  ['411-10', '颜色'],
  ['411-10-20', '编辑颜色', 'color.edit'],
  ['411-20', '尺码'],
  ['411-20-20', '编辑尺码', 'size.edit'],
  ['411-30', '品牌'],
  ['411-30-20', '编辑品牌', 'brand.edit'],
  ['411-40', '面料'],
  ['411-40-20', '编辑面料', 'material.edit'],
  ['411-50', '风格'],
  ['411-50-20', '编辑风格', 'style.edit'],

  ['404', '库存'],
  ['404-10', '盘点'],
  ['404-10-10', '查看库存', 'check.query'],
  ['404-10-20', '新增盘点单', 'check.add'],
  ['404-10-30', '处理盘点计划', 'check.deal'],
  ['404-10-40', '撤销盘点处理', 'check.rollback'],
  ['404-20', '调出'],
  ['404-20-10', '查看调出单', 'transferOut.query'],
  ['404-20-20', '新增调出单', 'transferOut.add'],
  ['404-20-30', '修改调出单', 'transferOut.edit'],
  ['404-20-40', '作废调出单', 'transferOut.cancel'],
  ['404-20-50', '查看和修改调拨价', 'transferOut.showAndEditTransferPrice'],
  ['404-30', '调入'],
  ['404-30-10', '查看调入单', 'transferIn.query'],
  ['404-30-20', '确认调入', 'transferIn.in'],
  ['404-30-30', '撤销调入', 'transferIn.rollback'],
  ['404-30-40', '作废调入单', 'transferIn.cancel'],
  ['404-30-50', '连锁调货', 'transferIn.chainTransferTab'],
  ['404-30-60', '连锁要货', 'transferIn.chainAskGoodsTab'],
  ['404-40', '补货申请'],
  ['404-40-10', '新增补货申请', 'apply.add'],
  ['404-40-20', '审核补货申请', 'apply.check'],
  ['404-40-30', '处理收到的申请', 'apply.receiveCheck'],

  ['405', '客户'],
  ['405-10', '客户管理'],
  ['405-10-10', '查看客户', 'customer.query'],
  ['405-10-20', '新增客户', 'customer.add'],
  ['405-10-30', '查看手机号', 'customer.checkPhone'],
  ['405-10-40', '查看客户合计', 'customer.balanceSum'],
  ['405-10-50', '客户对账单', 'customer.balanceNote'],
  ['405-10-60', '客户画像', 'customer.statistical'],
  ['405-10-70', '查看其它门店的客户数据', 'customer.multiShopCheck'],
  ['405-10-80', '修改会员等级', 'customer.editCustomerRank'],
  ['405-10-90', '调整积分', 'customer.adjustScore'],
  ['405-10-100', '作废客户的优惠券', 'customer.deleteCoupon'],
  ['405-10-110', '客户运营', 'customer.operations'],
  ['405-10-120', '收款', 'customer.receiveMoney'],
  ['405-20', '充值'],
  ['405-20-10', '客户充值', 'customer.charge'],
  ['405-20-20', '新增充值单', 'customer.chargeAdd'],
  ['405-20-30', '查看充值单', 'customer.chargeCheck'],
  ['405-20-40', '修改充值单', 'customer.chargeEdit'],
  ['405-20-50', '作废充值单', 'customer.chargeCancel'],
  ['405-30', '会员'],
  ['405-30-10', '编辑会员规则', 'vip.edit'],
  ['405-30-20', '作废付费会员记录', 'vip.svip_record_disable'],
  ['405-30-30', '编辑积分规则', 'score.edit'],
  ['405-30-40', '使用次卡', 'timesCard.timesCard'],

  ['406', '供应商'],
  ['406-10', '查看供应商', 'provider.query'],
  ['406-20', '新增供应商', 'provider.add'],
  ['406-30', '修改供应商', 'provider.update'],
  ['406-40', '给供应商付款', 'provider.payingMoney'],

  ['407', '营销'],
  ['407-10', '优惠券'],
  ['407-10-10', '新增优惠券', 'coupons.add'],
  ['407-10-20', '新客送券', 'coupons.coupons'],
  ['407-10-30', '发放优惠券', 'coupons.grant'],
  ['407-10-40', '自动发券规则', 'coupons.rules'],
  ['407-10-50', '停用优惠券', 'coupons.stop'],
  ['407-20', '促销活动'],
  ['407-20-10', '新增满减', 'fullReduction.add'],
  ['407-20-20', '修改满减', 'fullReduction.edit'],
  ['407-20-30', '新增限时折扣', 'timeLimitD.add'],
  ['407-20-40', '修改限时折扣', 'timeLimitD.edit'],
  ['407-20-50', '新增买X送Y', 'buyXFreeYAct.create'],
  ['407-20-60', '修改买X送Y', 'buyXFreeYAct.update'],
  ['407-20-70', '新增N件任选', 'countLimitAct.create'],
  ['407-20-80', '修改N件任选', 'countLimitAct.update'],
  ['407-30', '多倍积分'],
  ['407-30-10', '新增多倍积分', 'manyIntegral.add'],
  ['407-30-20', '修改多倍积分', 'manyIntegral.edit'],
  ['407-30-30', '自动多倍积分', 'manyIntegral.settings'],
  ['407-30-40', '停用多倍积分', 'manyIntegral.stop'],
  ['407-40', '推荐有礼'],
  ['407-40-10', '奖励设置', 'referralRewards.rewardSettings'],
  ['407-40-20', '奖励记录', 'referralRewards.rewardRecords'],
  ['407-40-30', '推荐排行', 'referralRewards.referrerRanking'],
  ['407-50', '增值应用'],
  ['407-50-10', '查看会员卡', 'appMarket.vipCard'],
  ['407-50-20', '编辑会员卡', 'appMarket.editVipCard'],
  ['407-50-30', '公众号授权', 'appMarket.editWXAuth'],
  ['407-50-40', '平台绑定', 'appMarket.platformAuth'],
  ['407-50-50', '短信营销', 'appMarket.sms'],
  ['407-50-60', '碰一碰贴纸', 'touchStickers.query'],

  ['408', '统计'],
  ['408-10', '经营日记'],
  ['408-10-10', '销售', 'diary.sale'],
  ['408-10-20', '客户', 'diary.customer'],
  ['408-10-30', '货品', 'diary.goods'],
  ['408-10-40', '利润', 'diary.profit'],
  ['408-10-50', '经营汇总', 'diary.businessSum'],
  ['408-10-60', '员工业绩', 'diary.staffPerformance'],
  ['408-10-70', '货品分析', 'diary.goodsAnalyze'],
  ['408-10-80', '连锁对账', 'diary.chainCheckBalanceNote'],
  ['408-10-90', '配货中心', 'diary.distributionCenter'],
  ['408-10-100', '查看多门店统计', 'diary.multiShop'],
  ['408-20', '合计'],
  ['408-20-10', '货品合计', 'homePage.goodsSum'],
  ['408-20-20', '采购合计', 'homePage.purchaseSum'],
  ['408-20-30', '销售合计', 'homePage.saleSum'],

  ['409', '员工'],
  ['409-10', '查看员工', 'staff.query'],
  ['409-20', '编辑员工', 'staff.edit'],

  ['410', '职位'],
  ['410-10', '查看职位', 'position.query'],
  ['410-20', '编辑职位', 'position.edit'],
  ['410-30', '设置职位权限', 'position.permission'],

  ['412', '资金'],
  ['412-10', '资金账户'],
  ['412-10-10', '查看资金账户', 'accounts.query'],
  ['412-10-20', '编辑资金账户', 'accounts.edit'],
  ['412-20', '收支'],
  ['412-20-10', '查看收支', 'inExp.inExp'],
  ['412-20-20', '新增收支单', 'inExp.add'],
  ['412-20-30', '新增收支类型', 'inExpType.add'],
  ['412-20-40', '修改收支类型', 'inExpType.update'],
  ['412-20-50', '停用收支类型', 'inExpType.disable'],
  ['412-30', '在线支付'],
  ['412-30-10', '开通和管理在线支付', 'shop.scanPay'],
  ['412-40', '商户钱包'],
  ['412-40-10', '查看钱包', 'wallet.main'],
  ['412-40-20', '交易记录', 'wallet.transactionRecord'],
  ['412-40-30', '提现', 'wallet.withdraw'],
  ['412-40-40', '银行卡', 'wallet.bankCard'],
  ['412-40-50', '资金流水', 'wallet.transactionFlow'],
  ['412-40-60', '收款码', 'wallet.code'],
  ['412-40-70', '钱包明细', 'wallet.detail'],

  ['413', '其它'],
  ['413-10', '功能设置', 'funcSetting.setting'],
  ['413-20', '查看其它门店单据', 'other.checkMultiShopBill'],
  ['413-30', '查看其它门店库存', 'other.showMultiShopStock'],
] as const satisfies Row[];

/**
 * Picks the rows with three elements and takes their third, which gives the union of all keys;
 * headings have two elements and drop out. This depends on `as const`, without which the keys
 * would be plain strings.
 */
type Key = Extract<(typeof ROWS)[number], readonly [string, string, string]>[2];
/**
 * Applied to each key in turn, this takes what stands before the first dot: 'sale.query' gives
 * 'sale' and 'saleOrder.edit' gives 'saleOrder'. Repeated areas merge in the union.
 */
type Area = Key extends `${infer A}.${string}` ? A : never;

/** The server's code of every function, by area and operation. */
export type Features = {
  /**
   * For each area, keys that don't begin with it become `never` and so disappear; the others keep
   * the part after the dot. The dot in the pattern matters: without it, 'saleOrder.edit' would
   * also match the area 'sale'.
   */
  [A in Area]: { [K in Key as K extends `${A}.${infer Operation}` ? Operation : never]: string };
};

/** A function, or a heading that holds functions, as the server's catalogue lists them. */
export interface FunctionNode {
  /**
   * The parts between hyphens give the path from the top, so the code alone tells where the node
   * belongs.
   */
  code: string;
  value: string;
  /**
   * Absent, not empty, on a node with nothing beneath it, such as '401-10-10'.
   */
  items?: FunctionNode[];
}

/**
 * Loosely typed while the loop fills it; it gets its exact type on export.
 */
const features: Record<string, Record<string, string>> = {};
/**
 * Lets a row find its heading while the tree is built, and afterwards answers for names and codes.
 * A `Map` keeps the order of insertion, so the list of codes follows the order of the rows.
 */
const nodes = new Map<string, FunctionNode>();

/** The headings of the first level with all that stands under them. */
export const functionCatalogue: FunctionNode[] = [];

// The cast gives rows of both lengths one shape, so that `key` can be taken from each and is
// undefined for headings.
for (const [code, value, key] of ROWS as readonly Row[]) {
  const node = { code, value };
  // Stores the very object that goes into the tree, so items added to it later show up in both
  // places. It has to be stored before the next row, which may look for it as its heading.
  nodes.set(code, node);
  // Cuts off the last part of the code: in '401-10-20' the last hyphen is at index 6, which leaves
  // '401-10'. A code without a hyphen gives -1, and `slice(0, -1)` would make '40' of '401';
  // `Math.max` turns that into 0, so the result is an empty text, under which no node is stored.
  const heading = nodes.get(code.slice(0, Math.max(code.lastIndexOf('-'), 0)));
  // A node whose heading isn't stored yet lands on the first level, which is why the order of rows
  // counts. Siblings also keep that order and aren't sorted by number: '411' comes between '403'
  // and '404'.
  if (heading) heading.items = [...(heading.items ?? []), node];
  else functionCatalogue.push(node);
  // Headings end here: they are in the tree and the lookup but have no entry in `Features`. The
  // test must stay below the tree building, or they would be missing there too.
  if (!key) continue;
  // Each key holds exactly one dot. With a second one, the split would drop the rest here, while
  // the type would keep it as part of the operation, and the two would no longer agree.
  const [area, operation] = key.split('.');
  // Adds to what the area already has, since its rows can lie apart: `goods` collects operations
  // from '403-10' through '403-40'. After 'sale.query' and 'sale.add', `features.sale` is `{
  // query: '401-10-10', add: '401-10-20' }`. If a key occurred twice, the later code would win.
  features[area] = { ...features[area], [operation]: code };
}

/**
 * The compiler can't follow the loop, so the cast vouches for the result. It holds as long as the
 * loop splits keys the way `Area` and `Features` do.
 */
export const Features = features as Features;

/**
 * Works for headings as well as functions: '401-10' gives '销售单'. A code that isn't in the list
 * gives undefined.
 */
export const functionName = (code: string) => nodes.get(code)?.value;

/** The codes of all levels. */
export const functionCodes = [...nodes.keys()];
