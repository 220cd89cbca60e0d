import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { Rec } from '../../../../server/core/records/record';
import { ask, openTestShop, setParameters } from '../../../bill/testShop';
import { AppAlert } from '../../../components/popup/AppAlert';
import { Toast } from '../../../components/popup/Toast';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { ShopManageStore } from '../../../staff/shops/ShopManageStore';
import { shopApi } from '../../../staff/shops/shopApi';
import { GoodsPropsAdjustApi } from '../../props/GoodsPropsAdjustApi';
import { PriceIntegerMethod } from '../PriceIntegerMethod';
import type { PriceType } from '../PriceTypeStore';
import { describePriceType } from './describeRule';
import { PrecisionMode } from './PrecisionMode';
import {
  convertApiDataToUIData,
  convertUIDataToApiData,
  getPriceTypeLabel,
  getShopNamesDisplayText,
  type PriceRule,
} from './PriceRule';
import { PriceRuleEditStore } from './PriceRuleEditStore';
import { PriceTypeEditStore } from './PriceTypeEditStore';
import { PriceTypeRulesStore } from './PriceTypeRulesStore';
import { calculatePriceRulePreview, isValidTrialPurchasePriceInput } from './priceRulePreview';
import { priceTypeEditor } from './priceTypeEditor';

const toast = vi.spyOn(Toast, 'show');

const priceType = (codeValue: number): PriceType => {
  const found = stores.priceTypeStore.priceList.find((one) => one.codeValue === codeValue);
  if (!found) throw new Error(`no price type ${codeValue}`);
  return found;
};

const propsOf = (codeValue: number) => JSON.parse(priceType(codeValue).props ?? '{}');
const record = (props: object) => ({ ...priceType(3), props: JSON.stringify(props) });

const rule = (fields: Partial<PriceRule>): PriceRule => ({
  ruleId: 'r',
  srcPriceType: '0',
  discount: 150,
  fixedNum: 0,
  shopIds: 'all' as const,
  precisionMode: PrecisionMode.Round,
  ...fields,
});

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  await stores.shopManageStore.loadAllShops();
});

beforeEach(async () => {
  toast.mockClear();
  await stores.priceTypeStore.getPriceItems();
});

test.each([
  ['nothing', undefined, []],
  ['by hand, with an old rule', { autoCountSalesPrice: 0, discount: 1.5 }, []],
  [
    'one plain rule',
    { autoCountSalesPrice: 1, srcPriceType: 0, discount: 1.5, fixedNum: 0, isRound: 1 },
    [{ shopIds: 'all', srcPriceType: '0', discount: 150, fixedNum: 0, precisionMode: 'isRound' }],
  ],
  [
    'shops of their own, an exact ratio, a flag that is a text',
    { shopRules: [{ shopIds: '3,7', discount: 1.155, fixedNum: '-5', isCeil: '1' }] },
    [{ shopIds: [3, 7], discount: 115.5, fixedNum: -5, precisionMode: 'isRound' }],
  ],
])('a price type with %s is read as it was stored', (_name, props, rules) => {
  const form = convertApiDataToUIData(
    props ? record(props) : { ...priceType(3), props: undefined },
  );
  expect(form.props.shopRules).toHaveLength(rules.length);
  expect(form.props.shopRules).toMatchObject(rules);
});

test('rules go back as they came, and settings that nobody knows here stay', () => {
  const stored = {
    shopIds: '3,7',
    srcPriceType: 1,
    fixedNum: '5',
    discount: 1.15,
    isRound: 0,
    isCeil: 0,
    isFloor: 0,
    isRetention: 0,
    isMantissa: 1,
    mantissa: 9,
  };
  const given = { isShow: 1, autoCountSalesPrice: 1, other: 'x', shopRules: [stored] };
  const form = convertApiDataToUIData(record(given));
  expect(JSON.parse(convertUIDataToApiData(form).props ?? '')).toEqual(given);
  expect(() => convertApiDataToUIData({ ...priceType(3), props: '{' })).toThrow();
  expect(() => convertApiDataToUIData(undefined)).toThrow('Invalid input data');
});

test('the editor for a single shop opens only once it is known that there is no other', async () => {
  const { shopManageStore } = stores;
  stores.shopManageStore = new ShopManageStore();
  expect(await priceTypeEditor()).toBe('PriceTypeRulesScreen');
  stores.shopManageStore = new ShopManageStore();
  vi.spyOn(shopApi, 'listShops').mockRejectedValueOnce(new Error('没有网络'));
  await expect(priceTypeEditor()).rejects.toThrow('没有网络');
  stores.shopManageStore = shopManageStore;
});

test('a supplier without ratios leaves the prices to their own rules', async () => {
  await setParameters({ init_price_from_supp_purprice: '1' });
  const store = new PriceTypeRulesStore(
    record({ autoCountSalesPrice: 1, discount: 2, isRound: 1 }),
  );
  await store.save();
  const suppliers: Rec<'sc_org_supp'>[] = ask('vx-syncdata', { table: 'sc_org_supp' }).rows;
  const supplier = suppliers.find(({ calcPriceConfig }) => !calcPriceConfig);
  const form = { suppId: supplier?.id, purPrice: 10 };
  expect(ask('vx-dres-spu-autoCalcPrices', form)).toEqual({ stdprice3: 20 });
  await setParameters({ init_price_from_supp_purprice: '0' });
});

test('the rule of a price is told only to who may see both prices', () => {
  const fields = { autoCountSalesPrice: 1, discount: 2, fixedNum: 0, isRound: 1 };
  const shown = (srcPriceType: number) => describePriceType(record({ ...fields, srcPriceType }));
  expect([shown(0), shown(1)]).toEqual([
    expect.stringContaining('200%'),
    expect.stringContaining('200%'),
  ]);
  const sight = vi.spyOn(PermissionSvc, 'hasGeneralPermission').mockReturnValue(false);
  expect([shown(0), shown(1)]).toEqual([t('autoCountPrice'), expect.stringContaining('200%')]);
  sight.mockRestore();
});

test('where a price comes from and the chosen shops are told by name, without shops that are gone', () => {
  const [first, second] = stores.shopManageStore.allShops;
  expect([getPriceTypeLabel(0), getPriceTypeLabel('1'), getPriceTypeLabel(2)]).toEqual([
    t('purchasePrice'),
    '零售价',
    '',
  ]);
  expect(getShopNamesDisplayText('all')).toBe(t('allShops'));
  expect(getShopNamesDisplayText([second.id, 99999, first.id].map(Number))).toBe(
    `${second.name},${first.name}`,
  );
  expect(getShopNamesDisplayText([])).toBe(t('noSelectedShops'));
});

test.each([
  ['whole', rule({}), '80', '120', '33.3%'],
  ['up', rule({ discount: 115, precisionMode: PrecisionMode.Ceil }), '33.1', '39', '15.1%'],
  ['down', rule({ discount: 115, precisionMode: PrecisionMode.Floor }), '33.1', '38', '12.9%'],
  [
    'exact',
    rule({ discount: 115, precisionMode: PrecisionMode.Retention }),
    '33.1',
    '38.07',
    '13.1%',
  ],
  [
    'with a 9 at its end',
    rule({ precisionMode: PrecisionMode.Mantissa, mantissa: 9 }),
    '80',
    '129',
    '38%',
  ],
  ['less an amount', rule({ discount: 100, fixedNum: -30 }), '100', '70', '-42.9%'],
  ['never below 0', rule({ discount: 100, fixedNum: -300 }), '100', '--', '--'],
  ['nothing without a price', rule({}), '', '--', '--'],
])('the preview is what the server makes of new goods: %s', async (_name, ...given) => {
  const [priceRule, trialPurchasePrice, price, margin] = given;
  const preview = { rule: priceRule, trialPurchasePrice, priceScale: 2 };
  const { previewPriceText, marginRateText } = calculatePriceRulePreview(preview);
  expect([previewPriceText.replace(/\.00$/, ''), marginRateText]).toEqual([price, margin]);

  const store = new PriceTypeRulesStore(priceType(3));
  for (const { ruleId } of store.rules) store.deleteRule(ruleId);
  store.setAutoCount(true);
  store.addRule(priceRule);
  await store.save();
  const { stdprice3 } = ask('vx-dres-spu-autoCalcPrices', { purPrice: trialPurchasePrice });
  expect(stdprice3 || '--').toBe(price === '--' ? '--' : Number(price));
});

test('a price that follows from the retail price tells no margin, since nobody said what the goods cost', () => {
  const memberPrice = rule({ srcPriceType: '1', discount: 90, precisionMode: PrecisionMode.Floor });
  const preview = { rule: memberPrice, trialPurchasePrice: '1990', priceScale: 2 };
  expect(calculatePriceRulePreview(preview)).toEqual({
    previewPriceText: '1,791.00',
    marginRateText: '--',
  });
});

test('all shops have one rule, as goods have one price, also where each had its own', async () => {
  const { shopId } = stores.commonStore;
  const own = { shopIds: String(shopId), srcPriceType: 0, discount: 3, isRound: 1 };
  const forAll = { shopIds: '-1', srcPriceType: 0, discount: 2, isRound: 1 };
  const store = new PriceTypeRulesStore(
    record({ autoCountSalesPrice: 1, shopRules: [own, forAll] }),
  );
  expect(store.rules).toMatchObject([{ shopIds: 'all', discount: 200 }]);
  const other = { ...own, shopIds: '99' };
  const older = new PriceTypeRulesStore(record({ autoCountSalesPrice: 1, shopRules: [other] }));
  expect(older.rules).toMatchObject([{ shopIds: 'all', discount: 300 }]);
  await older.save();
  expect(ask('vx-dres-spu-autoCalcPrices', { purPrice: 10 })).toEqual({ stdprice3: 30 });
  // The demonstration shop's members pay 95 % of the retail price.
  expect(ask('vx-dres-spu-autoCalcPrices', { stdprice1: 200 })).toEqual({ stdprice2: 190 });
});

test('only another rule is announced', () => {
  const shopRules = [{ shopIds: '-1', srcPriceType: 0, discount: 2, isRound: 1 }];
  const store = new PriceTypeRulesStore(record({ autoCountSalesPrice: 1, shopRules }));
  const [known] = store.rules;
  store.setName('会员价');
  expect(store.hasNewRule).toBe(false);
  store.updateRule(known.ruleId, { ...known, discount: 250 });
  expect(store.hasNewRule).toBe(true);
  store.setAutoCount(false);
  expect(store.hasNewRule).toBe(false);
  store.setAutoCount(true);
  store.deleteRule(known.ruleId);
  expect(store.hasNewRule).toBe(false);
});

test('a rule for some shops refuses a share of the price that was typed as a factor', () => {
  const store = new PriceRuleEditStore(rule({ shopIds: 'all' }));
  const faultWith = (discount: number) => {
    store.updateRule({ discount });
    return store.fault;
  };
  expect([0.8, 80, 0].map(faultWith)).toEqual([t('lowestRatio'), undefined, undefined]);
});

test('an editor with one rule begins with the one in force, and replaces those of single shops', async () => {
  const shopRules = [
    { shopIds: '99', discount: 2, fixedNum: '0', srcPriceType: 0, isRound: 1 },
    { shopIds: '-1', discount: 1.15, fixedNum: '3', isFloor: 1 },
  ];
  const given = { autoCountSalesPrice: 1, other: 'x', shopRules };
  const store = new PriceTypeEditStore(record(given));
  expect(store).toMatchObject({ ratioInPercent: '115', fixedNum: 3, priceIntegerMethod: 'floor' });

  expect([store.setRatio('0.5'), store.ratioInPercent]).toEqual([false, '115']);
  store.setRatio('120');
  store.setMethod(PriceIntegerMethod.Custom);
  store.setMantissa('10');
  expect(await store.save()).toBe(false);
  store.setMantissa('05');
  expect(await store.save()).toBe(true);
  const saved = propsOf(3);
  expect(saved).toMatchObject({
    discount: 1.2,
    fixedNum: 3,
    isMantissa: 1,
    isFloor: 0,
    other: 'x',
  });
  expect([saved.mantissa, saved.shopRules]).toEqual(['5', undefined]);
  expect(ask('vx-dres-spu-autoCalcPrices', { purPrice: 100 })).toEqual({ stdprice3: 125 });
});

const ownRules = [
  { shopIds: '11', discount: 2, fixedNum: '0', srcPriceType: 0, isRound: 1 },
  { shopIds: '12', discount: 3, fixedNum: '5', srcPriceType: 1, isMantissa: 1, mantissa: 9 },
];

test.each([
  ['rules of single shops', { autoCountSalesPrice: 1, shopRules: ownRules }],
  ['some that are switched off', { autoCountSalesPrice: 0, shopRules: ownRules }],
  ['a plain one that is switched off', { autoCountSalesPrice: 0, discount: 1.5, isCeil: 1 }],
])('another name or state changes nothing of its rules: %s', async (_what, props) => {
  for (const Store of [PriceTypeEditStore, PriceTypeRulesStore]) {
    const { id } = priceType(3);
    ask('vx-config-save-dict', { ...record({ ...props, isShow: 1 }), id, flag: 1 });
    await stores.priceTypeStore.getPriceItems();
    const store = new Store(priceType(3));
    await store.setEnabled(false);
    store.setName(`批发${Store.name}`);
    expect(store.hasNewRule).toBe(false);
    await store.save();
    expect(priceType(3).codeName).toBe(`批发${Store.name}`);
    expect(propsOf(3)).toEqual({ ...props, isShow: 0 });
    await store.setEnabled(true);
  }
});

test('a rule that is switched off is there again when it is switched on', () => {
  const shopRules = [{ shopIds: '-1', discount: 2.5, fixedNum: '1', srcPriceType: 0 }];
  const store = new PriceTypeEditStore(record({ autoCountSalesPrice: 0, shopRules }));
  expect(store).toMatchObject({ autoCountSalesPrice: false, ratioInPercent: '250', fixedNum: 1 });
});

test('one price type is the default; it can’t be stopped, nor a stopped one become it', async () => {
  const wholesale = new PriceTypeEditStore(priceType(3));
  await wholesale.setEnabled(false);
  await wholesale.makeDefault();
  expect([wholesale.isEnabled, wholesale.isDefault]).toEqual([false, false]);
  expect(toast).toHaveBeenCalledWith(t('stopPriceCantSetDefault'));

  await wholesale.setEnabled(true);
  await wholesale.makeDefault();
  expect(stores.commonStore.defaultPriceType).toBe('3');
  expect(stores.priceTypeStore.priceList.filter(({ isDefault }) => isDefault)).toHaveLength(1);
  await wholesale.setEnabled(false);
  expect(wholesale.isEnabled).toBe(true);
  const { id } = priceType(3);
  expect(() => ask('vx-config-disable-dict', { id })).toThrow('默认');
  expect(() => ask('vx-config-save-dict', { id, typeId: 402, flag: 0 })).toThrow('默认');
  await new PriceTypeEditStore(priceType(1)).makeDefault();
  await setParameters({ default_stdprice: '1' });
});

test('a change after a lost answer is saved too', async () => {
  const { savePriceDict } = GoodsPropsAdjustApi;
  vi.spyOn(GoodsPropsAdjustApi, 'savePriceDict').mockImplementationOnce(async (params) => {
    await savePriceDict(params);
    throw new Error('没有网络');
  });
  const store = new PriceTypeEditStore(priceType(3));
  store.setName('团购');
  await expect(store.save()).rejects.toThrow('没有网络');
  store.setName('拼团价');
  expect(await store.save()).toBe(true);
  expect(priceType(3).codeName).toBe('拼团价');

  const { saveNewMallPrice } = GoodsPropsAdjustApi;
  const mall = vi.spyOn(GoodsPropsAdjustApi, 'saveNewMallPrice');
  mall.mockImplementationOnce(async (...params) => {
    await saveNewMallPrice(...params);
    throw new Error('没有网络');
  });
  const { priceTypeStore } = stores;
  await expect(priceTypeStore.saveMallPrice({ percentage: 0.9 })).rejects.toThrow('没有网络');
  await priceTypeStore.saveMallPrice({ percentage: 0.8 });
  await priceTypeStore.getMallPriceItem();
  expect(priceTypeStore.mallPriceItem.percentage).toBe(0.8);
});

test('who renames a price type leaves the rule that a colleague has just set', async () => {
  const store = new PriceTypeEditStore(priceType(4));
  const colleague = new PriceTypeEditStore(priceType(4));
  colleague.setAutoCount(true);
  colleague.setRatio('150');
  await colleague.save();
  store.setName('网店价');
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  expect(await store.save()).toBe(true);
  expect(alert).toHaveBeenCalledOnce();
  expect(priceType(4).codeName).toBe('网店价');
  expect(JSON.parse(String(priceType(4).props))).toMatchObject({
    autoCountSalesPrice: 1,
    discount: 1.5,
  });
});

test('a renamed price type keeps its number', async () => {
  const store = new PriceTypeEditStore({ ...priceType(3), codeValue: 9, bizCode: '9' });
  store.setName(' 团购价 ');
  await store.save();
  expect(priceType(3)).toMatchObject({ codeName: '团购价', bizCode: '3' });
  store.setName(' ');
  expect(await store.save()).toBe(false);
  expect(() => ask('vx-config-save-dict', { typeId: 402, codeName: '新' })).toThrow();
});

test.each([
  ['', 2, true],
  ['12.', 2, true],
  ['12.34', 2, true],
  ['12.345', 2, false],
  ['12.', 0, false],
  ['-1', 2, false],
  ['1e3', 2, false],
])('“%s” may be typed with %i decimals: %s', (text, scale, isValid) => {
  expect(isValidTrialPurchasePriceInput(text, scale)).toBe(isValid);
});
