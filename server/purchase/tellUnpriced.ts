import type { SaleFormLine } from '../../src/bill/saleForm';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { tellPeople } from '../core/background/tellPeople';
import type { Bill } from '../core/billKinds';
import { may, maySee } from '../core/people/rights';
import { ownerOfShop, type Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { stylesFor } from '../goods/styleFilter';

const { goodsEditStdprice1, goodsEditPurPrice } = Features.goods;

const MOST_NAMED = 5;

/**
 * Who takes goods in may not be the one who says what they cost. Until somebody does, the till asks nothing
 * for them, and the shop owes nothing for them: whoever sets prices is led there.
 */
export function tellUnpriced(purchase: Bill, lines: SaleFormLine[], session: Session) {
  const owner = ownerOfShop(session);
  const tenantSpuIds = [...new Set(lines.map((line) => Number(line.tenantSpuId)))];
  const unpriced = stylesFor({ tenantSpuIds, stdpriceLte: 0, servFlag: 0 }, owner);
  if (unpriced.length && !may(goodsEditStdprice1, session)) {
    const goods = unpriced.map(({ id, name }) => ({ id, name }));
    const names = goods.slice(0, MOST_NAMED).map(({ name }) => name);
    const content = `${goods.length}款入库货品还没有售价：${names.join('、')}`;
    const message = { title: '请为货品定价', content, tagOne: 'goodsUnpriced', body: { goods } };
    tellPeople([goodsEditStdprice1], message, session);
  }
  const uncosted = sum(
    lines.filter(({ realPrice }) => !amount(realPrice)).map(({ num }) => amount(num)),
  );
  if (!uncosted || maySee(Generals.purprice, session)) return;
  const { id: billId, billNo } = purchase;
  const content = `采购单${billNo}有${uncosted}件货品没有进价，还没有计入应付货款`;
  const message = { title: '请填写进价', content, tagOne: 'purchaseUncosted', body: { billId } };
  tellPeople([goodsEditPurPrice], message, session);
}
