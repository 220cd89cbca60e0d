import { afterAll, beforeAll, expect, test } from 'vitest';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { DictType } from '../../src/db/DictType';
import { ruleInForce } from '../../src/goods/prices/rules/storedRule';
import type { Form, Session } from '../core/people/session';
import { records, update } from '../core/records/record';
import type { Kind } from '../core/records/recordFields';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' } as Session;
/** No other number of the shop looks like it. */
const RATIO = 7.7777;
const COSTS_FIRST = { srcPriceType: 0, discount: RATIO, fixedNum: RATIO };
const FROM_RETAIL = { srcPriceType: 1, discount: 0.5, shopIds: '11' };

let clerk: ReturnType<typeof logIn>;
let role: Form;
let ids: Record<'class' | 'supplier' | 'brand' | 'plainType' | 'type', number>;

beforeAll(() => {
  openTestShop();
  clerk = logIn('13800000003');
  role = records('role', { code: 'clerk' }, session)[0];
  const first = (kind: Kind, form: Form = {}) => records(kind, { flag: 1, ...form }, session)[0].id;
  const type = (codeValue: number) => first('sc_dict', { typeId: DictType.priceType, codeValue });
  ids = {
    class: first('dres_style_class'),
    supplier: first('sc_org_supp'),
    brand: first('sc_dict', { typeId: DictType.brand }),
    plainType: type(1),
    type: type(2),
  };
  const calcPriceConfig = JSON.stringify({ stdprice1: RATIO });
  update('dres_style_class', ids.class, { calcPriceConfig }, session);
  update('sc_org_supp', ids.supplier, { calcPriceConfig }, session);
  const setProps = (id: number, props: Form) =>
    update('sc_dict', id, { props: JSON.stringify(props) }, session);
  setProps(ids.brand, { purPrice: RATIO, stdprice1: 0.9 });
  setProps(ids.plainType, { autoCountSalesPrice: 1, discount: RATIO });
  const shopRules = [
    { ...FROM_RETAIL, shopIds: '-1' },
    { ...COSTS_FIRST, shopIds: '12' },
  ];
  setProps(ids.type, { autoCountSalesPrice: 1, shopRules });
});
afterAll(closeTestShop);

const { brand, funcSetting, goodsClass, provider } = Features;
const EDITING = [brand.edit, funcSetting.setting, goodsClass.edit, provider.add, provider.update];

/** What the clerk may see and do beside his usual work. */
function grant(seesCosts: boolean, ...rights: string[]) {
  const funcs = role.funcs.filter(({ id }: Form) => !EDITING.includes(id));
  const cols = [
    { colAlias: Generals.purprice, mode: Number(seesCosts) },
    { colAlias: Generals.provider, mode: 1 },
  ];
  update('role', role.id, { cols, funcs: [...funcs, ...rights.map((id) => ({ id }))] }, session);
}

const OUTLETS: [method: string, form: () => Form, right: string][] = [
  ['vx-dres-class-getById', () => ({ id: ids.class }), goodsClass.edit],
  ['vx-mdm-fetchSupplierListV2', () => ({ id: ids.supplier }), provider.update],
  ['vx-syncdata', () => ({ table: 'sc_org_supp' }), provider.update],
  ['vx-config-list-dict', () => ({ typeId: DictType.brand }), brand.edit],
  ['vx-qtr2-conf-dictListWithDresNum', () => ({ typeId: DictType.brand }), brand.edit],
  ['vx-config-list-dict', () => ({ typeId: DictType.priceType }), funcSetting.setting],
];

test.each(OUTLETS)(
  '%s tells ratios of the purchase price to whom they concern',
  (method, form, right) => {
    const told = () => JSON.stringify(clerk.ask(method, form())).includes(String(RATIO));
    const seen = [() => grant(false), () => grant(true), () => grant(false, right)].map(
      (change) => {
        change();
        return told();
      },
    );
    expect(seen).toEqual([false, true, true]);
  },
);

test('a till without them still knows which prices follow from others', () => {
  grant(false);
  const { rows } = clerk.ask('vx-syncdata', { table: 'sc_dict' });
  expect(JSON.stringify(rows)).not.toContain(String(RATIO));
  const propsOf = (id: number) => JSON.parse(rows.find((row: Form) => row.id === id).props);
  expect(propsOf(ids.brand)).toEqual({ stdprice1: 0.9 });
  expect(ruleInForce(propsOf(ids.plainType))).toMatchObject({ srcPriceType: 0 });
  expect(ruleInForce(propsOf(ids.type))).toEqual({ ...FROM_RETAIL, shopIds: '-1' });
  expect(propsOf(ids.type).shopRules[1]).toEqual({ srcPriceType: 0, shopIds: '12' });
  const calculate = (form: Form) => clerk.ask('vx-dres-spu-autoCalcPrices', form);
  expect(calculate({ stdprice1: 100 })).toEqual({ stdprice2: 50 });
  expect(calculate({ purPrice: 100 })).toEqual({});
});
