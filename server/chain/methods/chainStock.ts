import type { Handlers } from '../../core/forms/handlers';
import { shopParam } from '../../core/params';
import type { Handler, Session } from '../../core/people/session';
import { caption } from '../../core/records/captions';
import { styleOf } from '../../goods/styles';
import { skuKey } from '../../stock/openGoods';
import { offeredOrigins, skusOf, stockThere } from '../upstreamGoods';
import { asUpstream, upstreamsOf } from '../upstreams';

/** The head office's style of which one of the shop's came. */
function chainStyle(id: unknown, session: Session) {
  const own = styleOf(id, session);
  if (!own) return;
  for (const upstream of upstreamsOf(session, 'chain')) {
    const there = asUpstream(upstream, session);
    const [style] = offeredOrigins(own, there);
    if (style) return { own, style, upstream, there };
  }
  return undefined;
}

/** The shop's own code for a word of the head office's, among those in which the style comes. */
function codeFinder(field: 'colorId' | 'sizeId', codes: unknown, session: Session) {
  const known = String(codes ?? '')
    .split(',')
    .map((code) => [caption(field, code, session), Number(code)] as const);
  const byName = new Map(known);
  return (name: string) => byName.get(name) ?? 0;
}

/** What the head office has of a style, in the shop's own colours and sizes. */
const chainStock: Handler = ({ tenantSpuId }, session) => {
  const isShown = shopParam('show_chain_stock', session) === '1';
  const found = isShown && chainStyle(tenantSpuId, session);
  if (!found) return { rows: [] };
  const { own, style, upstream, there } = found;
  const colorOf = codeFinder('colorId', own.colorIds, session);
  const sizeOf = codeFinder('sizeId', own.sizeIds, session);
  const nums = new Map(
    stockThere([style.id], there).map(({ invKey, stockNum }) => [invKey, stockNum]),
  );
  return {
    rows: skusOf(style, there).map(({ colorId, sizeId, colorName, sizeName }) => ({
      invId: there.shopId,
      colorId: colorOf(colorName),
      sizeId: sizeOf(sizeName),
      stockNum: nums.get(skuKey({ tenantSpuId: style.id, colorId, sizeId })) ?? 0,
      vxCaption: { invId: upstream.name, colorId: colorName, sizeId: sizeName },
    })),
  };
};

export default {
  'vx-dres-checkWhetherChainSpu': ({ id }, session) => ({ val: Boolean(chainStyle(id, session)) }),
  'vx-rofa-chain-stockSheet': chainStock,
} satisfies Handlers;
