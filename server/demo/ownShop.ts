import { randomInt } from 'node:crypto';
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { RoundMode } from '../../src/bill/RoundMode';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { UserBizParamKeys } from '../../src/core/parameters/UserParamKeys';
import { DictType } from '../../src/db/DictType';
import { ReplenishmentType } from '../../src/statistics/tags/smartTagRule';
import { saveParam, tenantOf } from '../core/params';
import { hashPassword } from '../core/people/passwords';
import { numberMeant } from '../core/people/phoneNumbers';
import { initials } from '../core/places/pinyin';
import { FILE_VERSION, noteFileVersion, transaction, value } from '../core/records/db';
import { insert, type Rec } from '../core/records/record';
import { currencyIn } from '../core/texts/currencyIn';
import { nameOwnTransfers } from '../finance/ownTransfers';
import { SCORE_RULES } from '../points/points';
import { LATER_SETTINGS } from '../settings/laterSettings';
import { demoPositions } from '../staff/demoPositions';
import { saveSmartTagRule } from '../stock/replenishment';
import {
  ALIPAY,
  BANK,
  CASH,
  CLASSES,
  COLORS,
  EXPENSES,
  INCOME,
  LEVELS,
  type Name,
  nameIn,
  ONE_COLOR,
  ONE_SIZE,
  POSITIONS,
  PRICE_TYPES,
  SEASONS,
  type ShopLanguage,
  SIZES,
  SPECIAL_GOODS,
  UNITS,
  USUAL_COLORS,
  WECHAT,
} from './ownShopNames';
import { leaveWithoutOnlinePay } from './seedOnlinePay';
import { makeDict, makeStaff, type Unit } from './seedUnit';

export interface OwnShop {
  name: string;
  /** The owner's, with which he logs in. */
  phone: string;
  language: ShopLanguage;
  /** "GBP", say. */
  currency: string;
}

const UNIT_ID = 1;
const SHOP_ID = 11;
const OWNER_ID = 101;
/** What a member has to collect for each level. */
const LEVEL_SCORES = ['0', '1000', '5000'];

function makeOwnUnit({ name, phone, language, currency }: OwnShop): Unit {
  const owner = { id: '', unitId: UNIT_ID, shopId: SHOP_ID, userId: OWNER_ID };
  const session = { ...owner, isBoss: true, origin: '' };
  const uniCode = 'QL1001';
  const ids = { id: UNIT_ID, unitId: UNIT_ID, tenantId: 9001, uniCode };
  insert('unit', { ...ids, name, language, currency, commonIndustry: 1, isOwn: 1 }, session);
  const names = { name, nameShort: name, namePy: initials(name) };
  const rest = { telephone: '', detailAddr: '', fileId: '', logoFileId: '', showOrder: 0 };
  const shop = { id: SHOP_ID, shopId: SHOP_ID, ...names, ...rest, mobile: phone };
  return { session, shops: [insert('shop', shop, session)], uniCode };
}

function makeDictionaries(unit: Unit, say: (name: Name) => string, language: ShopLanguage) {
  const add = makeDict(unit);
  const addAll = (
    typeId: number,
    names: Name[],
    fields: (index: number) => Partial<Rec<'sc_dict'>> = () => ({}),
  ) => {
    for (const [index, name] of names.entries()) add(typeId, say(name), fields(index));
  };
  const { codeValue: colors } = add(DictType.colorGroup, say(USUAL_COLORS));
  for (const [rgb, name] of COLORS) add(DictType.color, say(name), { parentCode: colors, rgb });
  // Services are saved with these two codes.
  const anyColor = { codeValue: 1, parentCode: colors, props: JSON.stringify({ type: 'js' }) };
  add(DictType.color, say(ONE_COLOR), anyColor);
  // Scarves and bags have no other: it comes first.
  const { codeValue: anyGroup } = add(DictType.sizeGroup, say(ONE_SIZE));
  const anySize = { codeValue: 8, parentCode: anyGroup, props: JSON.stringify({ type: 'jm' }) };
  add(DictType.size, say(ONE_SIZE), anySize);
  for (const [group, usual, others] of SIZES) {
    const { codeValue: parentCode } = add(DictType.sizeGroup, say(group));
    for (const size of others?.[language] ?? usual) add(DictType.size, size, { parentCode });
  }
  addAll(DictType.season, SEASONS);
  addAll(DictType.unit, UNITS, (index) => ({
    props: JSON.stringify({ isDef: index ? '0' : '1' }),
  }));
  addAll(DictType.priceType, PRICE_TYPES, (index) => ({
    codeValue: index + 1,
    bizCode: String(index + 1),
    flag: index < 3 ? 1 : 0,
  }));
  addAll(DictType.vipRank, LEVELS, (index) => ({
    codeValue: index,
    props: JSON.stringify({ discount: 1, scoreValueClause: LEVEL_SCORES[index] }),
  }));
  addAll(DictType.income, INCOME, (index) => ({ bizCode: `in${index + 1}` }));
  addAll(DictType.expense, EXPENSES, (index) => ({ bizCode: `out${index + 1}` }));
  for (const [code, name, negative] of SPECIAL_GOODS) {
    insert('specialGoods', { code, name: say(name), negative, scoreCount: 1 }, unit.session);
  }
}

function makeClasses({ session }: Unit, say: (name: Name) => string) {
  const add = (name: string, parentId: number, showOrder: number) => {
    const level = parentId ? 2 : 1;
    const place = { parentId, level, hasChild: parentId ? 0 : 1, showOrder };
    return insert('dres_style_class', { name, namePy: initials(name), rem: '', ...place }, session);
  };
  for (const [place, [heading, classes]] of CLASSES.entries()) {
    const { id } = add(say(heading), 0, place);
    for (const [index, name] of classes.entries()) add(say(name), id, index);
  }
}

function makeAccounts({ session }: Unit, { language }: OwnShop) {
  const { CASH: cash, CARD: card, WECHAT: wechat, ALIPAY: alipay } = AccountsTypes;
  const accounts: [name: Name, acctType: number, chanId: number][] = [
    [CASH, 12, cash],
    [BANK, 13, card],
    ...(language.startsWith('zh')
      ? ([
          [WECHAT, 14, wechat],
          [ALIPAY, 14, alipay],
        ] as [Name, number, number][])
      : []),
  ];
  for (const [index, [name, acctType, chanId]] of accounts.entries()) {
    const kind = { name: nameIn(language, name), acctType, chanId, showOrder: index + 1 };
    const flags = { defaultFlag: index ? 0 : 1, printFlag: 0, onlineFlag: 0, payCap: 1024 };
    insert('account', { shopId: SHOP_ID, ...kind, ...flags, rem: '' }, session);
  }
}

function makeSettings({ session }: Unit, { currency }: OwnShop) {
  const { decimals, small } = currencyIn('zh', currency);
  const settings = {
    tenant: [
      tenantOf(session),
      // The banks behind scanned payments are Chinese.
      { ...LATER_SETTINGS.tenant, ...(currency !== 'CNY' && { rofa_close_scan_pay: '1' }) },
    ],
    unit: [session.unitId, { ...LATER_SETTINGS.unit, rofa_sales_pend_bill_notify: '1' }],
    shop: [
      session.shopId,
      {
        ...LATER_SETTINGS.shop,
        merge_color_and_size: '1',
        // A size that is sold out is missing, however many there are of the others.
        rofa_inv_warning_mode: '2',
        // Nobody owes his customers points that he hasn't promised.
        usescore: '0',
        ...(!decimals && { price_scale: '0' }),
        // Nobody has smaller coins than 角, and discounts leave less.
        ...(currency === 'CNY' && { sales_roundoff_mode: String(RoundMode.TenCents) }),
      },
    ],
  } as const;
  for (const owner of ['tenant', 'unit', 'shop'] as const) {
    const [id, texts] = settings[owner];
    for (const [code, text] of Object.entries(texts)) saveParam(owner, id, code, text, session);
  }
  // Nothing was sold yet from which one could tell what will be.
  saveSmartTagRule({ replenishmentRule: { type: ReplenishmentType.BySkuWarning } }, session);
  // Levels and gifts ask for as many points everywhere.
  const money = small / 10;
  const rules = [
    { domainKind: SCORE_RULES.consumption, money, score: 1, flag: 1 },
    { domainKind: SCORE_RULES.recharge, money, score: 1, flag: 0 },
    { domainKind: SCORE_RULES.deduction, money, score: 100, flag: 0 },
  ];
  for (const rule of rules) insert('scoreRule', rule, session);
}

/**
 * A new file gets an empty shop, ready for its first goods. Gives the password with which its owner gets in;
 * nothing where there is a shop already.
 */
export function beginOwnShop(shop: OwnShop): string | undefined {
  if (value('SELECT count(*) FROM rec')) return undefined;
  return transaction(() => {
    const password = makeShop(shop);
    noteFileVersion(FILE_VERSION);
    return password;
  });
}

function makeShop(shop: OwnShop) {
  const say = (name: Name) => nameIn(shop.language, name);
  const unit = makeOwnUnit(shop);
  const roles = demoPositions.flatMap(({ key, ...position }): Rec<'role'>[] => {
    if (!(key in POSITIONS)) return [];
    const name = say(POSITIONS[key as keyof typeof POSITIONS]);
    const role = insert('role', { sysFlag: 1, ...position, name }, unit.session);
    if (key === 'clerk' || key === 'trainee') {
      const { SALES_MIN_DISCOUNT, MODIFY_SALE_BILL_OWNER_ON_EDIT } = RoleParamKeys;
      saveParam('role', role.id, SALES_MIN_DISCOUNT, '0.7', unit.session);
      // Some are paid by what they have sold.
      saveParam('role', role.id, MODIFY_SALE_BILL_OWNER_ON_EDIT, '0', unit.session);
    }
    return [role];
  });
  const password = `Shop${randomInt(100_000, 1_000_000)}`;
  const mobile = numberMeant(shop.phone, unit.session);
  const owner = { id: OWNER_ID, name: say(POSITIONS.boss), mobile, role: roles[0] };
  makeStaff(unit, [{ ...owner, shops: unit.shops }], hashPassword(password));
  makeDictionaries(unit, say, shop.language);
  makeClasses(unit, say);
  makeAccounts(unit, shop);
  makeSettings(unit, shop);
  leaveWithoutOnlinePay(unit);
  nameOwnTransfers();
  // What the shop does from here on, it has learned.
  saveParam('user', OWNER_ID, UserBizParamKeys.rofa_need_beginner_task, '1', unit.session);
  return password;
}
