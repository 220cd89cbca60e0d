/*
 * Finds the bills of a customer whose balance is still open, so that another bill can settle them,
 * and looks up group-buying vouchers by their code.
 */
import type { Bill } from '../../core/billKinds';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import type { Handler } from '../../core/people/session';
import { find, pageOf } from '../../core/records/record';
import { findVouchers } from '../../marketing/groupon';
import { openBalancesOf } from '../../standing/standingOf';
import { checkReading } from '../billList';
import { canSettle } from '../canSettle';

/** The bills of a customer that were paid short or over, and that no other bill settles. */
const openBills: Handler<Fields<'compId' | 'verifyBillId'> & Paged> = (form, session) => {
  // Stands first, so that nothing is looked up for someone who may not read sales.
  checkReading('sale', session);
  // Is 0 when no bill is being edited.
  const editedBill = Number(form.verifyBillId) || 0;
  const compId = Number(form.compId);
  // Who isn't named has paid what he bought.
  const open = compId > 0 ? openBalancesOf(compId, editedBill) : [];
  const found = [...open]
    .flatMap(([id, balance]) => {
      // A bill that isn't found, has a zero balance or can't be settled becomes an empty list,
      // which `flatMap` drops.
      const bill = find('sale', id, session) as Bill | undefined;
      return bill && balance && canSettle(bill, editedBill, session) ? { ...bill, balance } : [];
    })
    .sort((a, b) => b.id - a.id);
  // Paging comes after filtering and sorting, so `total` counts every open bill and not just this
  // page.
  const shown = pageOf(found, form);
  return {
    rows: shown.map(({ id, billNo, proDate, due, balance }) => ({
      id,
      billNo,
      proDate,
      totalMoney: due,
      balance,
    })),
    total: found.length,
  };
};

export default {
  'vx-rofa-salesbill-openBills': openBills,
  'vx-qtr-groupon-findCoupons': ({ code }, session) => ({ rows: findVouchers(code, session) }),
} satisfies Handlers;
