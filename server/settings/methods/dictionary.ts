import { Features } from '../../../src/core/rights/Features';
import { plainName } from '../../../src/core/texts/plainName';
import { DictType } from '../../../src/db/DictType';
import { editorRights } from '../../../src/goods/editor/goodsRights';
import type { Common } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { param } from '../../core/params';
import { allow, anyOf, type Right } from '../../core/people/rights';
import { type Handler, refuse, type Session, saying } from '../../core/people/session';
import { initials } from '../../core/places/pinyin';
import { once } from '../../core/records/once';
import {
  find,
  flag,
  get,
  idsIn,
  list,
  listRecords,
  type Rec,
  records,
  save,
  update,
} from '../../core/records/record';
import type { FieldOf, Kind } from '../../core/records/recordFields';
import { brandRatios, priceRules, readBy } from '../../goods/costRatios';
import { allStyles } from '../../goods/styleFilter';

const DICT_RIGHTS: Record<number, string> = {
  [DictType.color]: Features.color.edit,
  [DictType.colorGroup]: Features.color.edit,
  [DictType.size]: Features.size.edit,
  [DictType.sizeGroup]: Features.size.edit,
  [DictType.brand]: Features.brand.edit,
  // The standard one stands behind quantities everywhere.
  [DictType.unit]: Features.brand.edit,
  [DictType.lining]: Features.material.edit,
  [DictType.inmaterial]: Features.material.edit,
  [DictType.style]: Features.style.edit,
  [DictType.vipRank]: Features.vip.edit,
  [DictType.priceType]: Features.funcSetting.setting,
};

/** An entry as its page sends it. */
type DictForm = Partial<Rec<'sc_dict'>> & Common;

/** Bills of income and expenses name their category by its `bizCode`. */
const CASH_CATEGORIES: number[] = [DictType.income, DictType.expense];

/** Seasons, standards and the like are entered with the goods that have them. */
const editsGoods = anyOf(editorRights);

const dictRight =
  (cashRight: (form: DictForm) => string): Right =>
  (form, session) => {
    const known = [form.id, ...idsIn(form)].map((id) => find('sc_dict', id, session)?.typeId);
    const types = [Number(form.typeId), ...known].filter(Boolean);
    return types.flatMap((typeId) =>
      CASH_CATEGORIES.includes(typeId)
        ? cashRight(form)
        : (DICT_RIGHTS[typeId] ?? editsGoods(form, session)),
    );
  };

const { add, update: change, disable } = Features.inExpType;
const saveRight = dictRight(({ id }) => (Number(id) > 0 ? change : add));
const stateRight = dictRight(() => disable);

const isDefaultUnit = ({ typeId, props }: DictForm) =>
  Number(typeId) === DictType.unit && String(JSON.parse(props || '{}').isDef) === '1';

/** Another entry that is called the same, in the same group. */
const namesake = (form: DictForm, session: Session) =>
  form.codeName
    ? records('sc_dict', { typeId: Number(form.typeId) }, session).find(
        ({ id, codeName, parentCode }) =>
          plainName(codeName) === plainName(form.codeName) &&
          id !== Number(form.id) &&
          Number(parentCode ?? 0) === Number(form.parentCode ?? 0),
      )
    : undefined;

/** Two that were called alike before stay as they are. */
const isNamedAnew = (form: DictForm, known: Rec<'sc_dict'> | undefined) =>
  plainName(known?.codeName) !== plainName(form.codeName) ||
  Number(known?.parentCode ?? 0) !== Number(form.parentCode ?? 0);

/** A unit of measure saved as the standard one takes that mark from the others. */
function prepareDict(form: DictForm, session: Session) {
  const typeId = Number(form.typeId);
  const given = typeof form.props === 'string' && form.props ? JSON.parse(form.props) : form.props;
  const known = find('sc_dict', form.id, session);
  // Only another unit takes the mark: without one, quantities would have none.
  const props = given && known && isDefaultUnit(known) ? { ...given, isDef: '1' } : given;
  if (typeId === DictType.unit && String(props?.isDef) === '1') {
    if (form.flag !== undefined && !Number(form.flag)) refuseDefaultUnit(form);
    for (const entry of records('sc_dict', { typeId }, session)) {
      if (entry.id === Number(form.id)) continue;
      const others = JSON.parse(entry.props || '{}');
      if (String(others.isDef) !== '1') continue;
      update('sc_dict', entry.id, { props: JSON.stringify({ ...others, isDef: '0' }) }, session);
    }
  }
  if (isNamedAnew(form, known) && namesake(form, session)) refuse(`“${form.codeName}”已存在`);
  return {
    ...form,
    ...(form.typeId !== undefined && { typeId }),
    ...(form.codeName && { namepy: initials(form.codeName) }),
    ...(props !== undefined && { props: JSON.stringify(props) }),
  };
}

/** Who may rename a category can't disable it on the way. */
function cashCategory({ id, hashKey, ...form }: DictForm, typeId: number): DictForm {
  const codeName = String(form.codeName ?? '').trim();
  return codeName ? { id, hashKey, typeId, codeName } : refuse('请输入名称');
}

/** Goods have a price for each type by its number: types are neither added nor renumbered. */
function keepPriceType(form: DictForm, session: Session): DictForm {
  if (!find('sc_dict', form.id, session)) refuse('价格类型不能新增');
  const { codeValue: _number, bizCode: _code, ...fields } = form;
  return { ...fields, typeId: DictType.priceType };
}

const refuseDefaultUnit = ({ codeName }: DictForm) => refuse(`“${codeName}”是默认单位，不能停用`);

/**
 * The unit of quantities that name no other has to stay, and so have prices at which some shop sells or transfers
 * goods by itself, those from which its mall's follow, and the one of goods that have no other.
 */
function checkStop(entry: Rec<'sc_dict'>, session: Session) {
  if (entry.flag !== 1) return;
  if (isDefaultUnit(entry)) refuseDefaultUnit(entry);
  if (entry.typeId !== DictType.priceType) return;
  const { codeValue, codeName } = entry;
  const shops = records('shop', {}, session);
  const usedBy = (code: string, standard?: string) =>
    shops.find(({ id }) => (param('shop', id, code) || standard) === String(codeValue));
  const usual = usedBy('default_stdprice', '1');
  if (usual) refuse(`“${codeName}”是${usual.name}的默认价格类型，不能停用`);
  const special = usedBy('sales_special_stdprice');
  if (special) refuse(`“${codeName}”是${special.name}的特价货品价格，不能停用`);
  const transfers = usedBy('movesumprice');
  if (transfers) refuse(`“${codeName}”是${transfers.name}的调拨价格，不能停用`);
  const mallPrices = records('mallPriceMap', { localPriceTypeId: codeValue, flag: 1 }, session);
  const mall = shops.find(({ id }) => mallPrices.some(({ shopId }) => shopId === id));
  if (mall) refuse(`${mall.name}的商城价格按“${codeName}”计算，不能停用`);
  if (Number(codeValue) === 1) refuse(`没有其他价格的货品按“${codeName}”销售，不能停用`);
}

const stopDict: HandlerOf<'vx-config-disable-dict'> = (form, session) => {
  for (const id of idsIn(form)) {
    checkStop(get('sc_dict', id, session), session);
  }
  return flag('sc_dict', 0)(form, session);
};

/** The form as far as it may change an entry of this kind. */
function dictForm(given: DictForm, session: Session): DictForm {
  const known = find('sc_dict', given.id, session);
  const typeId = Number(known?.typeId ?? given.typeId);
  // The form may be older than the choice of this entry as a default.
  if (known && given.flag !== undefined && Number(given.flag) !== 1) checkStop(known, session);
  if (typeId === DictType.priceType) return keepPriceType(given, session);
  if (CASH_CATEGORIES.includes(typeId)) return cashCategory(given, typeId);
  // Goods and bills name an entry by its number.
  return known ? { ...given, codeValue: known.codeValue } : given;
}

const saveEntry = save(
  'sc_dict',
  'typeId codeName namepy codeValue bizCode accode parentCode rootId showOrder isDefault rgb props rem flag',
  prepareDict,
);

const saveDict: HandlerOf<'vx-config-save-dict'> = (given, session) => {
  const form = dictForm(given, session);
  const former = Number(form.id) > 0 ? undefined : namesake(form, session);
  // Where it is added nobody sees that it was stopped: it starts again.
  const again = former?.flag === 0 && { id: former.id, flag: 1, codeValue: former.codeValue };
  const saved = saveEntry({ ...form, ...again }, session) as { val: number };
  const entry = find('sc_dict', saved.val, session);
  if (entry && !entry.codeValue) {
    const fields = { rootId: 0, parentCode: 0, showOrder: 0, ...entry, codeValue: entry.id };
    const bizCode = CASH_CATEGORIES.includes(entry.typeId) ? String(entry.id) : entry.bizCode;
    update('sc_dict', entry.id, { ...fields, bizCode }, session);
  }
  return { ...saved, codeValue: entry?.codeValue || saved.val };
};

const shownEntry = (entry: Rec<'sc_dict'>, session: Session) =>
  readBy(session, entry, brandRatios, priceRules);

const updateOrder =
  (kind: Kind): Handler =>
  ({ list: entries = [] }, session) => {
    for (const { id, showOrder } of entries) update(kind, id, { showOrder }, session);
    return { val: 1 };
  };

/** The field of a style that holds an entry of the dictionary. */
const PROPERTY_OF: Record<number, FieldOf<'dres_style'>> = {
  [DictType.brand]: 'brandId',
  [DictType.season]: 'season',
  [DictType.unit]: 'unit',
  [DictType.lining]: 'liningId',
  [DictType.style]: 'styleId',
};

/** How many styles carry each entry of a dictionary. */
function goodsCounts(field: FieldOf<'dres_style'> | undefined, session: Session) {
  const counts = new Map<number, number>();
  for (const style of field ? allStyles(session).values() : []) {
    const code = Number(field && style[field]) || 0;
    if (style.flag >= 0) counts.set(code, (counts.get(code) ?? 0) + 1);
  }
  return counts;
}

export default {
  'vx-config-list-dict': list('sc_dict', {
    orderBy: 'showOrder,id',
    search: ['codeName', 'namepy'],
    each: shownEntry,
  }),
  'vx-config-save-dict': allow(saveRight, once(saveDict)),
  'vx-config-enable-dict': allow(stateRight, saying('已启用', flag('sc_dict', 1))),
  'vx-config-disable-dict': allow(stateRight, saying('已停用', stopDict)),
  'vx-config-batchUpdateDictShowOrder': allow(saveRight, updateOrder('sc_dict')),
  'vx-qtr2-conf-dictListWithDresNum': (form, session) => {
    const counts = goodsCounts(PROPERTY_OF[Number(form.typeId)], session);
    return listRecords('sc_dict', form, session, {
      orderBy: 'showOrder,id desc',
      each: (entry) => ({
        ...shownEntry(entry, session),
        dresSpuCount: counts.get(Number(entry.codeValue)) ?? 0,
      }),
    });
  },
} satisfies Handlers;
