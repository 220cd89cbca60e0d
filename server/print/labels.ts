/*
 * Turns lines of goods and a label template into printer commands, one text per print order. A
 * line becomes a label of texts, values and a barcode, and a large count is split into several
 * orders. Then the texts are reduced to signs that the printer has, and only after that are they
 * laid out and Thai is drawn. Sample pictures take the same last step, so they follow the layout
 * of real labels. One wrong line refuses the whole call before any command is returned.
 */
import { LanguageType, type PaperLanguage } from '../../src/print/LanguageType';
import { labelPictures } from '../../src/print/labels/labelPictures';
import { type Label, labelText } from '../../src/print/labels/labelText';
import { prefixed } from '../../src/print/labels/prefixed';
import { labelMoney, SAMPLE_PRICE, sampleLabel } from '../../src/print/labels/sampleLabel';
import { THAI } from '../../src/print/paper/knownSigns';
import { printedSigns } from '../../src/print/paper/markup';
import { printable } from '../../src/print/paper/printable';
import { TAG_FIELDS, type TagField, type TagTemplate } from '../../src/print/TagTemplate';
import zhHansCn from '../../src/resource/texts/zhHansCn';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { shownMoney } from '../core/places/shownMoney';
import { caption } from '../core/records/captions';
import { type Rec, records } from '../core/records/record';
import type { FieldOf } from '../core/records/recordFields';
import { say, speaksChinese } from '../core/texts/say';
import type { Style } from '../goods/styleFilter';
import { styleOf } from '../goods/styles';
import { listPrices } from '../sale/priceNow';
import { sellingPrice } from '../statistics/sellingPrice';
import type { Sku } from '../stock/openGoods';
import type { AskedLabel } from './checkLabel';
import { withThaiDrawn } from './thaiOnLabels';

const MOST_COPIES = 9999;
/** Label printers count no further: more copies are ordered again. */
const COPIES_OF_ONE_ORDER = 999;

const isBarcode = (name: string) => name === 'barcode';

/** How labels look in a shop that has no template yet. */
export const standardTemplate = (): Omit<TagTemplate, 'name' | 'defaultFlag'> => ({
  width: 40,
  high: 30,
  printCount: 1,
  fields: Object.fromEntries(
    TAG_FIELDS.map(({ name, title, isStandard }): [string, TagField] => [
      name,
      { print: isStandard ? 1 : 0, prefix: isBarcode(name) ? '' : `${say(zhHansCn[title])}:` },
    ]),
  ),
});

/** Goods of a colour and size, and how many labels they get. */
export interface LabelLine extends Sku {
  num: number;
}

/**
 * Only a detail with flag 1 counts. Without one the result is undefined, and labelOf falls back to
 * the style's own barcode.
 */
const barcodeOf = ({ tenantSpuId, colorId, sizeId }: Sku, session: Session) =>
  records('dres_style_detail', { tenantSpuId, colorId, sizeId, flag: 1 }, session)[0]?.barcode;

const labelPrice = (price: number, session: Session) => labelMoney(shownMoney(price, session));

/** What stands on a label as the name behind an id of the style. */
const PROPERTIES: Record<string, FieldOf<'dres_style'>> = {
  brand: 'brandId',
  season: 'season',
  execStd: 'execStdId',
  safetyCat: 'safetyCatId',
  grade: 'gradeId',
  origin: 'originId',
  inspecter: 'inspecterId',
};

function priceOn(name: string, style: Style, line: Sku, session: Session) {
  if (name === 'tagPrice') return style.tagPrice;
  // What listPrices gives for this colour and size replaces the style's fields of the same name,
  // so it must be spread last.
  const goods = { ...style, ...listPrices(style, line) };
  return name === 'retailPrice' ? goods.stdprice1 : sellingPrice(session).priceOf(goods);
}

/**
 * Looks for the names with a branch of their own, then for those in PROPERTIES; whatever is left
 * is taken for a price. A new text field needs one of the two, or it would be printed as money.
 */
function fieldValue(name: string, style: Style, line: Sku, session: Session): unknown {
  if (name === 'code' || name === 'name') return style[name];
  if (name === 'color') return caption('colorId', line.colorId, session);
  if (name === 'size') return caption('sizeId', line.sizeId, session);
  const property = PROPERTIES[name];
  if (property) return caption(property, style[property], session);
  // Goods may be labelled before anybody has given them a price: none is no gift.
  const price = Number(priceOn(name, style, line, session)) || 0;
  return price ? labelPrice(price, session) : '';
}

function labelOf(line: LabelLine, fields: TagTemplate['fields'], session: Session): Label {
  const style = styleOf(line.tenantSpuId, session) ?? refuse('货品不存在或已被删除');
  // The count may come as text: '3' becomes 3, while 'x' becomes NaN and fails the next check.
  const count = Number(line.num);
  if (!(Number.isInteger(count) && count > 0)) refuse('打印数量须为大于0的整数');
  if (count > MOST_COPIES) refuse(`每个货品一次最多打印${MOST_COPIES}张标签`);
  // The order is that of TAG_FIELDS, whatever the template's own. A field without a value drops
  // out together with its prefix, so no title stands alone.
  const printed = TAG_FIELDS.flatMap(({ name }) => {
    const field = fields[name];
    if (isBarcode(name) || field?.print !== 1) return [];
    const value = fieldValue(name, style, line, session);
    return value ? [{ name, text: prefixed(field.prefix, value), value: String(value) }] : [];
  });
  // An empty barcode falls back too, which ?? would let through.
  const barcode = barcodeOf(line, session) || style.barCode;
  // nameAt counts among the printed fields, not among TAG_FIELDS, and is -1 when the name isn't
  // printed.
  return {
    texts: printed.map(({ text }) => text),
    values: printed.map(({ value }) => value),
    nameAt: printed.findIndex(({ name }) => name === 'name'),
    barcode: fields.barcode?.print === 1 ? barcode : undefined,
    codePrefix: fields.barcode?.prefix,
    count,
  };
}

/**
 * Takes 999 off until the rest fits: 2000 copies give 999, 999 and 2. With the limit of 9999 that
 * makes at most 11 orders.
 */
function ordersOf(label: Label): Label[] {
  if (label.count <= COPIES_OF_ONE_ORDER) return [label];
  const rest = { ...label, count: label.count - COPIES_OF_ONE_ORDER };
  return [{ ...label, count: COPIES_OF_ONE_ORDER }, ...ordersOf(rest)];
}

/** The commands for a label, in signs that printers have. */
export function labelCommands(
  label: Label,
  size: Parameters<typeof labelText>[1],
  language: PaperLanguage = LanguageType.ZH,
) {
  // Splitting by THAI leaves the Thai runs at the odd places. They skip printedSigns and are left
  // to withThaiDrawn; the parts between them are cut down to what the printer's language has.
  const inKnownSigns = (text: string) =>
    printable(text)
      .split(THAI)
      .map((part, place) => (place % 2 ? part : printedSigns(part, language)))
      .join('');
  const texts = label.texts.map(inKnownSigns);
  const values = label.values?.map(inKnownSigns);
  return withThaiDrawn(labelText({ ...label, texts, values }, size));
}

/** The commands for labels of so many pieces each. */
export const labelTexts = (
  details: LabelLine[],
  { fields, width, high, ...layout }: AskedLabel & Fields<'fields'>,
  language: PaperLanguage,
  session: Session,
) =>
  details
    .flatMap((line) => ordersOf(labelOf(line, fields ?? {}, session)))
    .map((label) => labelCommands(label, { ...layout, width, high }, language));

/** A template's label for goods that stand for all others, as a picture. */
export function samplePicture(
  { width, high, fields = {} }: Rec<'codeTagTemplate'>,
  session: Session,
) {
  const sample = sampleLabel(fields, speaksChinese(), labelPrice(SAMPLE_PRICE, session));
  return labelPictures(labelCommands(sample, { width, high }))[0];
}
