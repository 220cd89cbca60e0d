/*
 * Answers two lookups by barcode from a small table held in the code: one gives the entry as it
 * is, the other shapes it into a new style of one colour and one size. Both find the entry in the
 * same way, and neither saves anything.
 */
import { DictType } from '../../../src/db/DictType';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { refuse, type Session } from '../../core/people/session';
import { records } from '../../core/records/record';

interface NationalGoods {
  name: string;
  brand: string;
  spec: string;
  tagPrice: number;
}

/** Some goods of a shared catalogue, by the barcode that their maker printed on them. */
const CATALOGUE: Record<string, NationalGoods> = {
  6901234567892: { name: '纯棉圆领短袖T恤', brand: '简棉', spec: '白色 均码', tagPrice: 99 },
  6920000000012: { name: '羊毛混纺围巾', brand: '暖序', spec: '灰色 均码', tagPrice: 168 },
  6930000000028: { name: '真皮针扣腰带', brand: '衡木', spec: '黑色 均码', tagPrice: 259 },
};

/**
 * The barcode may come as a number or as text with blanks around it; both lead to the same key.
 */
const entryOf = (gbCode: unknown) =>
  CATALOGUE[String(gbCode ?? '').trim()] ?? refuse('云库中没有此条码的货品');

/**
 * Searches the stored text of props, so it finds a record only while that is written without a
 * blank after the colon. Without a match the id is 0.
 */
const uniform = (typeId: number, type: string, session: Session) =>
  records('sc_dict', { typeId }, session).find(({ props }) =>
    String(props).includes(`"type":"${type}"`),
  )?.codeValue ?? 0;

/** What the catalogue knows as a record of new goods. */
const asGoods: HandlerOf<'vx-dres-spu-previewSpuFromGbCode'> = ({ gbCode }, session) => {
  const { name, tagPrice } = entryOf(gbCode);
  const [colorId, sizeId] = [
    uniform(DictType.color, 'js', session),
    uniform(DictType.size, 'jm', session),
  ];
  // The ids of 0 mark a style that has no record yet. The tag price serves as the sale price too:
  // 99 in the catalogue gives 99 in both fields.
  return {
    tenantSpuId: 0,
    spuCommonDto: {
      id: 0,
      code: '',
      name,
      flag: 1,
      tagPrice,
      stdprice1: tagPrice,
      colorIds: String(colorId),
      sizeIds: String(sizeId),
    },
    spuExtraDto: { gbCode },
    spuBarcodes: [{ colorId, sizeId, barcode: gbCode }],
  };
};

export default {
  'vx-dres-spu-previewGbCode': ({ gbCode }) => ({ gbCode, ...entryOf(gbCode) }),
  'vx-dres-spu-previewSpuFromGbCode': asGoods,
} satisfies Handlers;
