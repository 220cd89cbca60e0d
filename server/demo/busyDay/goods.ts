import { randomUUID } from 'node:crypto';
import { BillRecordType } from '../../../src/bill/BillRecordType';
import type { SaleFormLine } from '../../../src/bill/saleForm';
import { plus, round, times } from '../../../src/core/numbers/DecimalMath';
import type { Line } from '../../core/billKinds';
import { dateText } from '../../core/records/record';
import { type BusyShop, OTHER_SHOP, SCALE, sumOf, type Worker } from './busyShop';

const BUY = 'vx-rofa-savePurchaseBill';

/** Goods that come, go and are counted, and money beside the trade. */
export function goodsWork(shop: BusyShop) {
  const { random, owner, neighbour, bosses, suppliers, styles, skus } = shop;
  const { attempt, head, way, paid, piece, pickOf, keep } = shop;

  function purchase(at: Worker, details: SaleFormLine[], more: object = {}) {
    const goods = sumOf(details, 'money');
    const [favorMoney, otherCost] =
      goods > 100
        ? random.pick([
            [0, 0],
            [5, 0],
            [0, 18],
          ])
        : [0, 0];
    const totalMoney = plus(goods, otherCost, -favorMoney);
    const sums = { totalMoney, favorMoney, otherCost, totalNum: sumOf(details, 'num') };
    const main = head(at, { compId: random.pick(suppliers), ...sums, ...more });
    const now = random.pick([totalMoney, round(totalMoney / 2, SCALE), 0]);
    return { isPend: 0, main, details, payways: paid(at, now), fin: { balance: 0 } };
  }
  const bought = (num: number) => piece(num, 0.42);

  /** So many pieces of different colours and sizes. */
  function pieces(...nums: number[]) {
    const first = random.int(0, skus.length - nums.length);
    return nums.map((num, index) => ({ ...skus[first + index], num, commitNum: num }));
  }

  function twoShops() {
    const at = random.pick(bosses);
    return { at, other: bosses.find((one) => one !== at) as Worker };
  }

  return {
    buy() {
      const at = random.pick(bosses);
      const form = purchase(at, [bought(random.int(3, 9)), bought(random.pick([2, 4, -1]))]);
      keep('purchase', at, form, attempt(at, BUY, form));
    },
    sendBack() {
      const at = random.pick(bosses);
      attempt(at, BUY, purchase(at, [bought(-2)]));
    },
    editPurchase() {
      const bill = pickOf('purchase');
      if (!bill) return;
      const { at, id } = bill;
      const { ver } = at.ask('vx-rofa-loadOrderDetail', { id }).main;
      attempt(at, BUY, purchase(at, [bought(3), bought(1)], { id, ver }));
    },
    cancelPurchase() {
      const bill = pickOf('purchase');
      if (bill) attempt(bill.at, 'vx-rofa-cancelPurchaseBill', { id: bill.id });
    },
    orderGoods() {
      const at = random.pick(bosses);
      const form = purchase(at, [bought(6), bought(4)]);
      keep('purchaseOrder', at, form, attempt(at, 'vx-rofa-savePurchaseOrder', form));
    },
    receive() {
      const order = pickOf('purchaseOrder');
      if (!order) return;
      const { at, id } = order;
      const { main, details } = at.ask('vx-rofa-loadPurchaseUnDeliveryData', { id });
      const come = (details as (Line & { deliverNum: number })[]).flatMap((line) => {
        const { id: relBillDetId, tenantSpuId, colorId, sizeId, price, realPrice } = line;
        const num = random.int(0, line.num - line.deliverNum);
        const money = round(times(num, realPrice), SCALE);
        const sku = { tenantSpuId, colorId, sizeId, relBillDetId };
        return num ? { ...sku, num, price, realPrice, money } : [];
      });
      if (!come.length) return;
      const origin = { srcType: BillRecordType.OrderBill, relBillId: id, relBillVer: main.ver };
      attempt(at, BUY, purchase(at, come, { ...origin, compId: main.compId }));
    },
    paySupplier() {
      const at = random.pick(bosses);
      const account = { accountId: at.accounts.现金, payCap: 1, payMoney: random.int(10, 90) };
      const payment = { ...head(at), compId: random.pick(suppliers), ...account };
      const reply = attempt(at, 'vx-mdm-payForGiveMoney', payment);
      if (!reply || random.chance(0.8)) return;
      attempt(at, 'vx-mdm-canclePayForGiveMoney', { id: reply.val });
    },
    /** What the head office or a wholesaler has sent. */
    takeIn() {
      const [srcType, list] = random.pick([
        [BillRecordType.AgentBill, 'vx-rofa-chain-pur-distBill-list'],
        [BillRecordType.WrStockIn, 'vx-rofa-chain-link-getLinkDistBillList'],
      ] as const);
      const [waiting] = owner.ask(list, { flag: 1 }).rows as {
        distBillId: number;
        chainUniCode: string;
      }[];
      if (!waiting) return;
      const { distBillId, chainUniCode } = waiting;
      const named = { distBillId, chainUniCode };
      const { main, details } = owner.ask('vx-rofa-chain-pur-distBill-detail', named);
      const { distBillVer, billNo: partnerBillNo, favorMoney, otherCost, totalMoney } = main;
      const sums = { favorMoney, otherCost, totalMoney };
      const origin = { srcType, partnerBillId: distBillId, partnerBillNo, distBillVer };
      const form = {
        main: head(owner, { ...origin, chainUniCode, ...sums }),
        details: details.map((line: SaleFormLine) => ({
          ...line,
          stdprice1: Math.ceil(line.price * 2),
        })),
        payways: paid(owner, totalMoney),
        fin: { balance: 0 },
      };
      const isOfWholesaler = srcType === BillRecordType.WrStockIn;
      const reply = attempt(owner, BUY, form);
      if (isOfWholesaler) keep('takenIn', owner, form, reply);
    },
    move() {
      const { at, other } = twoShops();
      const form = { otherShopId: other.shopId, billDetails: pieces(2, 1) };
      const reply = attempt(at, 'vx-rofa-saveTransfersBill', form);
      if (!reply) return;
      const id = reply.val;
      const fate = random.int(0, 4);
      if (fate === 1) attempt(at, 'vx-inv-move-out-bill-cancel', { id });
      if (fate > 1) attempt(other, 'vx-inv-move-in-bill-receive', { id });
      if (fate === 2) attempt(other, 'vx-inv-move-in-bill-cancel', { id });
    },
    ask() {
      const { at, other } = twoShops();
      const billDetails = pieces(3, 2);
      const form = { targetShopId: other.shopId, billDetails };
      const reply = attempt(at, 'vx-inv-askBill-saveBill', form);
      if (!reply) return;
      const details = billDetails.map((line) => ({ ...line, num: 1, otherShopId: at.shopId }));
      const answer = { askBillIds: [reply.val], main: { srcType: 2 }, details };
      attempt(other, 'vx-inv-move-out-bill-saveFromAskSum', answer);
    },
    sendToNeighbour() {
      const form = { otherShopId: OTHER_SHOP, billDetails: pieces(2) };
      const reply = attempt(owner, 'vx-inv-chain-move-out-bill-save', form);
      if (!reply) return;
      const [{ id }] = neighbour.ask('vx-inv-chain-move-bill-list', { inOutType: 2 }).rows;
      const fate = random.int(0, 3);
      if (fate === 1) attempt(owner, 'vx-inv-chain-move-bill-cancel', { id: reply.val });
      if (fate > 1) attempt(neighbour, 'vx-inv-chain-move-bill-confirm', { id });
      if (fate > 2) attempt(neighbour, 'vx-inv-chain-move-bill-revoke', { id });
    },
    correct() {
      const billDetails = pieces(random.int(0, 9), random.int(0, 9));
      attempt(random.pick(bosses), 'vx-dres-adjustInv', { billDetails });
    },
    check() {
      const at = random.pick(bosses);
      const plan = { shopId: at.shopId, checkType: '5' };
      const planId = attempt(at, 'vx-rofa-saveCheckPlan', plan)?.val;
      attempt(at, 'vx-rofa-saveCheckBill', { planId, billDetails: pieces(3, 0, 7) });
      attempt(at, 'vx-rofa-dealCheckPlan', { id: planId, bizDate: dateText() });
      if (random.chance(0.3)) attempt(at, 'vx-rofa-rollBackCheckPlan', { id: planId });
    },
    keepCashBook() {
      const at = random.pick(bosses);
      const [kind, catId] = random.pick([
        ['In', 'in1'],
        ['Exp', 'out2'],
      ]);
      const money = random.int(100, 9999) / 100;
      const form = { main: head(at), details: [{ catId, money }], payways: [way(at, money)] };
      const reply = attempt(at, `vx-rofa-fin${kind}Bill-saveBill`, form);
      if (!reply || random.chance(0.8)) return;
      attempt(at, `vx-rofa-fin${kind}Bill-deleteBill`, { id: reply.val });
    },
    openAccount() {
      const account = { name: `备用金${randomUUID()}`, acctType: 12, balMoney: 300 };
      attempt(random.pick(bosses), 'vx-fin-simple-acct-save', account);
    },
    changePrice() {
      const style = random.pick([...styles.values()]);
      const purPrice = round(style.purPrice * 1.1, SCALE);
      const spuCommonDto = { purPrice, stdprice1: style.stdprice1 + 10 };
      const isDone = attempt(owner, 'vx-dres-saveGoods', { id: style.id, spuCommonDto });
      if (isDone) Object.assign(style, spuCommonDto);
    },
    putAway() {
      const at = random.pick(bosses);
      const spuRange = { tenantSpuIds: String(random.pick(skus).tenantSpuId) };
      attempt(at, 'vx-inv-trans-toSeasonalInv', { spuRange });
      if (random.chance(0.5)) attempt(at, 'vx-inv-trans-backFromSeasonalInv', { spuRange });
    },
    stopGoods() {
      const spuRange = { tenantSpuIds: String(random.pick(skus).tenantSpuId) };
      const deed = random.pick(['disable', 'enable']);
      attempt(owner, `vx-dres-spu-${deed}ByWhere`, { spuRange });
    },
  };
}
