import { isChineseLocale } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { TAG_FIELDS, type TagTemplate } from '../TagTemplate';
import { type Label, leftOut } from './labelText';
import { prefixed } from './prefixed';

export const SAMPLE_PRICE = 1299;

/** The yuan's sign is as wide as Chinese letters. */
export const labelMoney = (money: string) => money.replace('¥', '￥');

/** As long as they mostly are. */
const SAMPLES: Record<string, string> = {
  code: 'A1001',
  name: '收腰连衣裙',
  color: '藏青',
  size: 'M',
  execStd: 'GB/T 2660',
  safetyCat: 'GB 18401 B类',
  origin: '浙江杭州',
  grade: '合格品',
};

const IN_ENGLISH: Record<string, string> = {
  name: 'Waisted dress',
  color: 'Navy',
  safetyCat: 'GB 18401 class B',
  origin: 'Hangzhou, Zhejiang',
  grade: 'Standard quality',
};

type Fields = Partial<TagTemplate['fields']>;

const printedFields = (fields: Fields) =>
  TAG_FIELDS.filter(({ name }) => name !== 'barcode' && fields[name]?.print === 1);

/** A label for goods that stand for all others, priced in the shop's currency. */
export function sampleLabel(
  fields: Fields,
  isChinese = isChineseLocale(),
  price = labelMoney(moneyText(SAMPLE_PRICE)),
): Label {
  const printed = printedFields(fields);
  const prices = { price, retailPrice: price, tagPrice: price };
  const samples: Record<string, string> = {
    ...SAMPLES,
    ...(isChinese ? {} : IN_ENGLISH),
    ...prices,
  };
  const values = printed.map(({ name }) => samples[name] ?? '×××');
  return {
    texts: values.map((value, place) => prefixed(fields[printed[place].name]?.prefix, value)),
    values,
    nameAt: printed.findIndex(({ name }) => name === 'name'),
    barcode: fields.barcode?.print === 1 ? '1234567890' : undefined,
    codePrefix: fields.barcode?.prefix,
    count: 1,
  };
}

/** The fields that a template has switched on, and its labels no room for. */
export function fieldsWithoutRoom({
  fields,
  ...size
}: Pick<TagTemplate, 'width' | 'high' | 'fields'>) {
  const printed = printedFields(fields);
  return leftOut(sampleLabel(fields), size).map((place) => printed[place]);
}
