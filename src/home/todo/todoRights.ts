import { Features } from '../../core/rights/Features';

interface TodoRights {
  /** Opens the list in which it stands. */
  sees: string;
  /** One of them ends it; without any, whoever sees it does. */
  ends?: string[];
}

const { sale, saleOrder, purchase, purchaseOrder, check, transferIn, apply, customer } = Features;

/** Whom something that waits in the shop calls, by the server's names. */
const todoRights = {
  salesOrderBill: { sees: sale.query, ends: [saleOrder.delivery, saleOrder.done] },
  purOrderBill: { sees: purchase.query, ends: [purchaseOrder.delivery, purchaseOrder.done] },
  checkBill: { sees: check.query, ends: [check.add, check.deal] },
  moveBill: { sees: transferIn.query, ends: [transferIn.in] },
  askBill: { sees: apply.receiveCheck },
  chainMoveBill: { sees: transferIn.chainTransferTab },
  chainMoveAskBill: { sees: transferIn.chainAskGoodsTab },
  salesPendBill: { sees: sale.query, ends: [sale.add] },
  purPendBill: { sees: purchase.query, ends: [purchase.add] },
  purDistBill: { sees: purchase.chainSaleGoods },
  linkDistBill: { sees: purchase.chainSaleGoods },
  salesPayFailureBill: { sees: sale.query },
  rechargePayFailureBill: { sees: customer.chargeCheck },
} satisfies Record<string, TodoRights>;

export type TodoKey = keyof typeof todoRights;

export function mayEnd(kind: TodoKey, may: (right: string) => boolean) {
  const { sees, ends }: TodoRights = todoRights[kind];
  return may(sees) && (!ends || ends.some(may));
}
