export interface PastedContact {
  contactName: string;
  contactPhone: string;
  detailAddress: string;
}

const LABELS =
  /(收货人|收件人|联系人|姓名|收货电话|联系电话|联系方式|手机号码|手机号|手机|电话|所在地区|详细地址|收货地址|地址)\s*[:：]/g;
/** A mobile number may be written in groups; a postcode or the number of a house is shorter. */
const NUMBER = /(?<!\d)(?:1\d{2}[ -]\d{4}[ -]\d{4}|\+?\d[\d-]{6,14}\d)(?!\d)/;
const ENDS_LIKE_PLACE = /[\d省市区县镇乡村路街道巷弄号楼栋室座]$/;

/** Who is to get a parcel where, from one text as customers send it. Nothing where it isn't all there. */
export function contactIn(text: string): PastedContact | undefined {
  const number = text.match(NUMBER)?.[0];
  if (!number) return;
  const isHan = /\p{Script=Han}/u.test(text);
  // Elsewhere blanks stand within names.
  const between = isHan ? /[\s,，;；、。]+/ : /\s*[\n,;]\s*/;
  const parts = text
    .replace(number, '\n')
    .replace(LABELS, '\n')
    .split(between)
    .map((part) => part.trim())
    .filter(Boolean);
  if (parts.length < 2) return;
  const [first, ...others] = parts;
  // Some people are called like roads.
  const isPlaceFirst = ENDS_LIKE_PLACE.test(first) && !ENDS_LIKE_PLACE.test(others.at(-1) ?? '');
  const isNameLast = isPlaceFirst || first.length > others.join('').length;
  const contactName = (isNameLast ? parts.pop() : parts.shift()) as string;
  const detailAddress = parts.join(isHan ? ' ' : ', ');
  return { contactName, contactPhone: number.replace(/[ -]/g, ''), detailAddress };
}
