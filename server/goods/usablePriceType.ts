import { DictType } from '../../src/db/DictType';
import { refuse, type Session } from '../core/people/session';
import { records } from '../core/records/record';

/** Whoever chooses a price type may not have heard that a colleague has stopped it. */
export function checkPriceType(codeValue: unknown, session: Session) {
  const ofType = { typeId: DictType.priceType, codeValue: Number(codeValue) };
  const [type] = records('sc_dict', ofType, session);
  if (type?.flag === 0) refuse(`价格类型“${type.codeName}”已停用，请选择其他价格类型`);
}
