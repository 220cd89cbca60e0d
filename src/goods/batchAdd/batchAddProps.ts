import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import { COMMON, type PropertyChoice } from '../editor/goodsProperties';
import { generalOfRow } from '../editor/goodsRights';
import { skuKey } from '../editor/skuKey';
import type { ChosenSpec } from '../specs/ColorSizeStore';

/** The value of one property, of one new goods or of all of them. */
export interface PropRecord extends PropertyChoice {
  propKey: string;
  /** Absent where the value is for the whole batch. */
  uniqueID?: string;
  scoped?: string;
}

interface Property {
  key: string;
  title: TextKey;
}

/** Chosen from lists of the shop. */
const DICTIONARY: Property[] = [
  { key: 'classId', title: 'class' },
  { key: 'orgSuppId', title: 'provider' },
  { key: 'brandId', title: 'brand' },
  { key: 'season', title: 'season' },
  { key: 'unit', title: 'unit' },
  { key: 'styleId', title: 'goodsStyle' },
  { key: 'gradeId', title: 'grade' },
  { key: 'safetyCatId', title: 'safetyCategory' },
  { key: 'inspecterId', title: 'inspector' },
  { key: 'originId', title: 'placeOfOrigin' },
  { key: 'execStdId', title: 'execStandard' },
  { key: 'inmaterial', title: 'outerFabric' },
  { key: 'ingredients', title: 'fabricContent' },
  { key: 'liningId', title: 'material' },
];

/** Typed in. */
const EXTRA: Property[] = [
  { key: 'discount', title: 'discount' },
  { key: 'saleCycle', title: 'saleDays' },
  { key: 'rem', title: 'remark' },
];

export const dictProps = DICTIONARY.map(({ key }) => key);
export const extraProps = EXTRA.map(({ key }) => key);

/** Whatever prices can follow from. */
export const shouldCalcPriceKeys = [
  'purPrice',
  'tagPrice',
  'brandId',
  'classId',
  'orgSuppId',
  'stdprice1',
];

/** The rows of the property pages, for who may see them. */
export const shownProps = () =>
  [...DICTIONARY, ...EXTRA].filter(({ key }) => {
    const general = generalOfRow[key];
    return !general || stores.commonStore.hasGeneralPermission(general);
  });

/** By this the numbers and barcodes of a goods know a colour and size. */
export const stockKey = (
  color: Pick<ChosenSpec, 'codeValue'>,
  size: Pick<ChosenSpec, 'codeValue'>,
) => skuKey({ colorId: color.codeValue, sizeId: size.codeValue });

export const isPriceKey = (key: string) => key === 'purPrice' || /^stdprice\d$/.test(key);

/** In which part of the goods record a property stands. */
export const scopeOf = (key: string) => (COMMON.includes(key) ? 'spuCommonDto' : 'spuExtraDto');
