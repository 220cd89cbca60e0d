import { Features, functionCodes } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';

const { sale, saleOrder, purchase, purchaseOrder, goods, check, transferIn, transferOut } =
  Features;
const { customer, diary, homePage, provider, timesCard, coupons, apply } = Features;

const BOSS_ONLY = [
  Features.position.edit,
  Features.position.permission,
  ...Object.values(Features.wallet),
  Features.funcSetting.setting,
];

const all = (area: Record<string, string>) => Object.values(area);

const grant = (codes: string[], figures: string[]) => ({
  funcs: codes.map((id) => ({ id })),
  cols: Object.values(Generals).map((colAlias) => ({
    colAlias,
    mode: figures.includes(colAlias) ? 1 : 0,
  })),
});

const TRAINEE = [sale.query, sale.add, goods.query, goods.stdprice1, customer.query];

const CLERK = [
  ...TRAINEE,
  sale.update,
  sale.wipeZero,
  sale.genScore,
  goods.stdprice2,
  goods.checkInv,
  customer.add,
  customer.checkPhone,
  customer.chargeAdd,
  customer.charge,
  customer.chargeCheck,
  customer.receiveMoney,
  timesCard.timesCard,
  coupons.grant,
  check.query,
  apply.add,
  ...all(saleOrder),
];

/** What a clerk may do as soon as there is another shop: ask it for goods, see what it has, and take in what it sends. */
export const AMONG_SHOPS = [transferIn.query, transferIn.in, Features.other.showMultiShopStock];

const WAREHOUSE = [
  goods.query,
  goods.add,
  goods.modifyInv,
  goods.checkInv,
  goods.statisticalStock,
  provider.query,
  provider.add,
  homePage.goodsSum,
  homePage.purchaseSum,
  diary.goods,
  ...all(purchase),
  ...all(purchaseOrder),
  ...all(check),
  ...all(transferIn),
  ...all(transferOut),
];

const MANAGER = functionCodes.filter((code) => !BOSS_ONLY.includes(code));

/** What the positions of the demonstration shop allow. The boss needs no list. */
export const demoPositions = [
  { key: 'boss', name: '老板', code: 'gm', ...grant(functionCodes, all(Generals)) },
  {
    key: 'manager',
    name: '店长',
    code: 'manager',
    ...grant(MANAGER, all(Generals)),
  },
  {
    key: 'clerk',
    name: '店员',
    code: 'clerk',
    ...grant(CLERK, [Generals.customerBalance, Generals.brand]),
  },
  { key: 'trainee', name: '实习店员', code: 'trainee', ...grant(TRAINEE, []) },
  {
    key: 'warehouse',
    name: '仓管',
    code: 'warehouse',
    ...grant(WAREHOUSE, [Generals.purprice, Generals.provider, Generals.providerBalance]),
  },
  // Sees only what was sold by himself.
  { key: 'seller', name: '导购', code: 'seller', ...grant(CLERK, [Generals.brand]) },
  // Takes goods in without knowing what they cost.
  { key: 'receiver', name: '收货员', code: 'receiver', ...grant(WAREHOUSE, [Generals.provider]) },
  // Runs one shop, and sees the figures of no other.
  {
    key: 'deputy',
    name: '值班店长',
    code: 'deputy',
    ...grant(
      MANAGER.filter((code) => code !== diary.multiShop),
      all(Generals),
    ),
  },
] as const;
