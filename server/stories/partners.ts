import { DictType } from '../../src/db/DictType';
import { joinUpstream, type UpstreamType } from '../chain/upstreams';
import type { Form, Session } from '../core/people/session';
import { caption } from '../core/records/captions';
import { dateText, records, update } from '../core/records/record';
import { ownCodes } from '../purchase/supplierGoods';
import { as, HERE, THERE } from './people';

/** Businesses that sell to both shops, and work with the application, too. */
export type Partner = 'the wholesaler' | 'the head office';

const TYPES: Record<Partner, [UpstreamType, unitId: number]> = {
  'the wholesaler': ['link', 5],
  'the head office': ['chain', 4],
};

const GOODS: Record<Partner, string> = { 'the wholesaler': 'jacket', 'the head office': 'sweater' };
/** As the stories' goods have them. */
const [COLOR, SMALL] = [1, 8];

interface Joined {
  unitId: number;
  uniCode: string;
  chainUniCode: string;
  /** The shop from which he sells. */
  shopId: number;
  /** What he is in the shops' books. */
  suppId: number;
  /** The shops in his. */
  customers: Record<number, number>;
}

export const partners = new Map<Partner, Joined>();

const owner: Session = { unitId: 1, shopId: HERE, userId: 101, id: '', isBoss: true, origin: '' };

/** Both shops get his goods from now on. */
export function connect(name: Partner) {
  const [type, unitId] = TYPES[name];
  const {
    suppId,
    chainUniCode,
    upUniCode: uniCode,
  } = joinUpstream(type, unitId, [HERE, THERE], owner);
  update('sc_org_supp', suppId, { flag: 1, name }, owner);
  const customers = Object.fromEntries(
    records('sc_user_cust', { buyerUnitId: 1 }, { ...owner, unitId }).map((customer) => [
      customer.buyerShopId,
      customer.id,
    ]),
  );
  const { shopId } = as(name).record;
  partners.set(name, { unitId, uniCode, chainUniCode, shopId, suppId, customers });
}

/** A business that has sold nothing to the shops yet. */
export function joinPartner(name: Partner) {
  connect(name);
  sellGoods(name);
}

/** He has 100 of his own goods, in a colour and size that the shops call the same; they cost him 30. */
function sellGoods(name: Partner) {
  const { shopId } = as(name).record;
  const session = { ...owner, unitId: TYPES[name][1], shopId };
  const colorId = ownCodes(DictType.color, session)(caption('colorId', COLOR, owner));
  const sizeId = ownCodes(DictType.size, session)(caption('sizeId', SMALL, owner));
  const specs = { colorIds: `${colorId}`, sizeIds: `${sizeId}` };
  as(name).ask('vx-dres-saveGoods', {
    spuCommonDto: {
      name: GOODS[name],
      code: `1-${GOODS[name]}`,
      ...specs,
      purPrice: 30,
      stdprice1: 50,
    },
    spuExtraDto: { docId: 'picture', isPublic: 1 },
    stock: [{ colorId, sizeId, stockNum: 100 }],
  });
}

const TO_COME = ['vx-rofa-chain-link-getLinkDistBillList', 'vx-rofa-chain-pur-distBill-list'];
const ASKED = ['vx-rofa-chain-link-getLinkAskBillList', 'vx-rofa-chain-askBill-list'];

/** What a shop's lists say that it has to take in, and that it has asked for. */
function awaited(shopId: number) {
  const { ask } = as('the owner', shopId);
  const lists = (methods: string[], form: Form) =>
    methods.map((method) => ask(method, { pageSize: 0, flag: 1, ...form }));
  return {
    waiting: lists(TO_COME, {}).reduce((sum, { total }) => sum + total, 0),
    asked: lists(ASKED, { askFlag: 1 }).reduce((sum, list) => sum + list.sum.totalNum, 0),
  };
}

/** What they have in their own books, and what is open with them. */
export function partnerFigures(): Record<string, number> {
  const all: Record<string, number> = {};
  if (!partners.size) return all;
  for (const [place, shopId] of Object.entries({ here: HERE, there: THERE })) {
    const { waiting, asked } = awaited(shopId);
    all[`waiting ${place}`] = waiting;
    all[`asked ${place}`] = asked;
  }
  for (const [name, { shopId, customers }] of partners) {
    const { ask } = as(name);
    const list = ask('vx-dres-spu-list', { shopId, flag: 1, pageSize: 0 });
    for (const goods of list.rows as Form[]) all[`${goods.name} at ${name}`] = goods.invNum;
    all[`worth at ${name}`] = list.sum.invTotalCost;
    const days = { proDateGte: '2027-03-10', proDateLte: dateText(), shopIds: String(shopId) };
    const { money, profit } = ask('vx-rofa-diary-findProfitSum', days);
    all[`sales of ${name}`] = money;
    all[`profit of ${name}`] = profit;
    for (const [buyer, traderId] of Object.entries(customers)) {
      const { balance } = ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId });
      const place = Number(buyer) === HERE ? 'here' : 'there';
      all[`owed by ${place} at ${name}`] = -balance;
    }
  }
  return all;
}
