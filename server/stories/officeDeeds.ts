/*
 * Books an income or an expense in the owner's name and hands back the means to void it.
 */
import { dateText } from '../core/records/record';
import { act, head, type Pay, payways } from './deeds';
import { HERE } from './people';

const NOTES = {
  income: ['vx-rofa-finInBill-saveBill', 'vx-rofa-finInBill-deleteBill', 'in1'],
  expense: ['vx-rofa-finExpBill-saveBill', 'vx-rofa-finExpBill-deleteBill', 'out1'],
} as const;

/** Money that has nothing to do with goods. */
export function note(
  kind: keyof typeof NOTES,
  pay: Pay,
  { day = dateText(), shopId = HERE }: { day?: string; shopId?: number } = {},
) {
  const [save, remove, catId] = NOTES[kind];
  const ways = payways(pay, shopId);
  // The amount comes from the first payway alone, so `pay` has to name one.
  const details = [{ catId, money: ways[0].money }];
  const main = { ...head(shopId), proDate: day, rem: '' };
  const { val: id } = act('the owner', save, { main, details, payways: ways }, shopId);
  // Keeps the id and the shop, so a note of the other shop is voided there.
  return { void: () => act('the owner', remove, { id }, shopId) };
}
