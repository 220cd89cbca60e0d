import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { DictType } from '../../src/db/DictType';
import { type StoredRule, storedRulesOf } from '../../src/goods/prices/rules/storedRule';
import { may, maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import type { Rec } from '../core/records/record';
import { configOf } from './goodsPrices';

/** A record of whatever kind, or what of it a device keeps. */
type AnyRecord = Partial<Rec>;

/** What some of the staff aren't told. */
export interface Veil {
  name: string;
  isOpen(session: Session): boolean;
  /** The record without it; nothing where the whole record is hidden. */
  shown(record: AnyRecord): AnyRecord | undefined;
}

/**
 * Prices follow from what goods cost: who sees a price could tell the cost by its ratio. Only those get it
 * who may see costs, or may change the ratio.
 */
const ofCosts = (name: string, rights: string[], shown: (record: AnyRecord) => AnyRecord) => ({
  name,
  isOpen: (session: Session) =>
    maySee(Generals.purprice, session) || rights.some((right) => may(right, session)),
  shown,
});

const withoutConfig = (record: AnyRecord) => ({ ...record, calcPriceConfig: '' });

/** That there is a rule, and from which price it starts, tills have to know. */
function withoutRatio(rule: StoredRule): StoredRule {
  if (Number(rule.srcPriceType)) return rule;
  const { discount: _ratio, fixedNum: _amount, ...rest } = rule;
  return { ...rest, srcPriceType: 0 };
}

const { brand, funcSetting, goodsClass, provider } = Features;

export const classRatios = ofCosts('withoutClassRatios', [goodsClass.edit], withoutConfig);

export const supplierRatios = ofCosts(
  'withoutSupplierRatios',
  [provider.add, provider.update],
  withoutConfig,
);

/** A brand's other ratios start from the tag price, and tills work prices out by them. */
export const brandRatios = ofCosts('withoutBrandRatios', [brand.edit], (entry) => {
  if (Number(entry.typeId) !== DictType.brand || !entry.props) return entry;
  const { purPrice: _ratio, ...props } = configOf(entry.props);
  return { ...entry, props: JSON.stringify(props) };
});

export const priceRules = ofCosts('withoutPriceRules', [funcSetting.setting], (entry) => {
  if (Number(entry.typeId) !== DictType.priceType || !entry.props) return entry;
  const props = configOf(entry.props);
  const { shopRules } = props;
  const shown = {
    ...(storedRulesOf(props).length ? withoutRatio(props) : props),
    ...(Array.isArray(shopRules) && { shopRules: shopRules.map(withoutRatio) }),
  };
  return { ...entry, props: JSON.stringify(shown) };
});

/** A record as somebody may read it. */
export const readBy = <Row extends AnyRecord>(
  session: Session,
  record: Row,
  ...veils: ReturnType<typeof ofCosts>[]
) =>
  veils.reduce<AnyRecord>(
    (shown, veil) => (veil.isOpen(session) ? shown : veil.shown(shown)),
    record,
  ) as Row;
