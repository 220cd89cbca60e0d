import { DictType } from '../../src/db/DictType';
import { OWN_TRANSFER } from '../../src/finance/inExp/InExpType';
import { ownerOfShop } from '../core/people/session';
import { initials } from '../core/places/pinyin';
import { toCustomers } from '../core/places/toCustomers';
import { rows } from '../core/records/db';
import { insert, update } from '../core/records/record';
import { say } from '../core/texts/say';

const LAST = 1000;

/** Each business has a category, on both sides, for what it takes from the till to the bank. */
export function nameOwnTransfers() {
  for (const unit of rows<{ unitId: number }>("SELECT unitId FROM rec WHERE kind = 'unit'")) {
    const codeName = toCustomers(unit, () => say('自有账户互转'));
    const session = ownerOfShop(unit);
    const names = { codeName, namepy: initials(codeName), bizCode: OWN_TRANSFER };
    const place = { rootId: 0, parentCode: 0, showOrder: LAST };
    for (const typeId of [DictType.income, DictType.expense]) {
      const { id } = insert('sc_dict', { typeId, ...names, ...place }, session);
      update('sc_dict', id, { codeValue: id }, session);
    }
  }
}
