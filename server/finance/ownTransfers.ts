import { DictType } from '../../src/db/DictType';
import { OWN_TRANSFER } from '../../src/finance/inExp/InExpType';
import { ownerOfShop } from '../core/people/session';
import { initials } from '../core/places/pinyin';
import { toCustomers } from '../core/places/toCustomers';
import { rows } from '../core/records/db';
import { annotate, insert, type Rec, update } from '../core/records/record';
import { say } from '../core/texts/say';

const LAST = 1000;

/** What the category is called, and found by. */
function ownNames(unit: Pick<Rec, 'unitId'>) {
  const codeName = toCustomers(unit, () => say('自有账户互转、老板存取款'));
  return { codeName, namepy: initials(codeName) };
}

/** Each business has a category, on both sides, for what it takes from the till to the bank, and its owner home. */
export function nameOwnTransfers() {
  for (const unit of rows<{ unitId: number }>("SELECT unitId FROM rec WHERE kind = 'unit'")) {
    const session = ownerOfShop(unit);
    const names = { ...ownNames(unit), bizCode: OWN_TRANSFER };
    const place = { rootId: 0, parentCode: 0, showOrder: LAST };
    for (const typeId of [DictType.income, DictType.expense]) {
      const { id } = insert('sc_dict', { typeId, ...names, ...place }, session);
      update('sc_dict', id, { codeValue: id }, session);
    }
  }
}

/** With the second write it was whole: whatever came later was somebody's. */
const AS_MADE = 2;

/** Its former name said nothing of owners, who booked what they took as an expense. */
export function nameOwnersMoney() {
  for (const { id, unitId } of rows<Pick<Rec, 'id' | 'unitId'>>(
    `SELECT id, unitId FROM rec WHERE kind = 'sc_dict'
     AND data ->> 'bizCode' = ? AND data ->> 'ver' = ?`,
    OWN_TRANSFER,
    AS_MADE,
  )) {
    annotate('sc_dict', id, ownNames({ unitId }), ownerOfShop({ unitId }));
  }
}
