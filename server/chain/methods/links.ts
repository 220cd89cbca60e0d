/*
 * Links a shop to wholesalers, brings a business to a head office, and keeps the supplier that
 * stands for an upstream in the shop's books. Accepted invitations and scanned codes meet in one
 * connecting step, which has to bear repetition because a phone may send its request again. Ending
 * a link asks for consent while deliveries wait, and replacing a supplier is checked against
 * receipts already booked. Upstreams are told when a link begins or ends.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { param, saveParam, tenantOf } from '../../core/params';
import { allow, bossOnly, maySee } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { askFirst } from '../../core/records/consent';
import { find, get, update } from '../../core/records/record';
import { quoted } from '../../core/texts/say';
import { bindSupplier, checkRebinding } from '../../purchase/receipts';
import { isBeforeFirstSale } from '../../settings/beginners';
import { codedUpstream, isSupplied, linkTo, nameOf } from '../connecting';
import { waitingDistributions } from '../distribution';
import { invitations, type Supplying, supplyingUnits } from '../membership';
import { tellBosses } from '../tellBosses';
import {
  asUpstream,
  buyerAt,
  leaveUpstream,
  type Upstream,
  unitUpstreams,
  upstreamsOf,
} from '../upstreams';

const { setting } = Features.funcSetting;

/** The upstream's owner reads who is supplied by him now, or no longer. */
function tellUpstream(upstream: Upstream, tagOne: string, title: string, session: Session) {
  const body = { compId: buyerAt(upstream, session)?.id };
  // The message names the caller but is sent with the upstream's session, so that it reaches the
  // bosses over there and not the caller's own.
  tellBosses(
    { title, content: quoted(nameOf(session)), tagOne, body },
    asUpstream(upstream, session),
  );
}

/** In a business that has never been in a chain they are hidden. */
function openChainPages(session: Session) {
  const tenant = tenantOf(session);
  if (param('tenant', tenant, 'enable_chain') === '1') return;
  saveParam('tenant', tenant, 'enable_chain', '1', session);
}

/**
 * Whoever agrees to a wholesaler is linked to him at once. With a head office the owner still says which
 * of his shops join.
 */
function connect(upstream: Supplying, session: Session) {
  // `linkTo` has to come first: the row read next belongs to the new link. When it reports nothing
  // new, the upstream isn't told again.
  if (upstream.supplies === 'link' && linkTo(upstream, session)) {
    const [linked] = upstreamsOf(session, 'link').filter((one) => one.upUnitId === upstream.id);
    tellUpstream(linked, 'chainLinkSuccess', '批零连接成功', session);
  }
  // Done on agreement and not on joining, since the owner needs these pages to choose his shops.
  if (upstream.supplies === 'chain') openChainPages(session);
  const { name, uniCode: chainUniCode, supplies: type } = upstream;
  return { val: true, name, chainUniCode, type };
}

/**
 * The oldest invitation that waits, but for those that the owner has put off or that a code has overtaken.
 * Who is new looks around first.
 */
const invitation: Handler = ({ exceptIds = [] }, session) => {
  // An empty answer and no refusal, because the method is open to users who aren't the owner.
  if (!session.isBoss || isBeforeFirstSale(session)) return {};
  // One id may arrive bare and several as a list: '7' becomes [7], and ['7', '9'] becomes [7, 9].
  const putOff = [exceptIds].flat().map(Number);
  const inviting = supplyingUnits().filter((upstream) => !isSupplied(upstream, session));
  for (const { id, flag, upUnitId } of invitations(session)) {
    const upstream = inviting.find((one) => one.id === upUnitId);
    if (flag !== 1 || !upstream || putOff.includes(id)) continue;
    const { name, uniCode: chainUniCode, supplies: type } = upstream;
    return { id, name, chainUniCode, type };
  }
  return {};
};

const answerInvitation: Handler = ({ id, isAccepted: given }, session) => {
  const { upUnitId, flag, isAccepted: former } = get('invitation', id, session);
  const isAccepted = Number(given) === 1;
  // A closed invitation takes the same answer again. Accepted once, a second yes runs on to
  // `connect`, while a no is refused.
  if (flag !== 1 && former !== isAccepted) refuse('该邀请已处理');
  // An invitation counts as withdrawn once its sender is no longer among the supplying units.
  const upstream = supplyingUnits().find((unit) => unit.id === upUnitId);
  if (!upstream) refuse('该邀请已撤回');
  // Written for the first answer alone; a repetition leaves the record as it was.
  if (flag === 1) update('invitation', Number(id), { flag: 0, isAccepted }, session);
  return isAccepted ? connect(upstream, session) : { val: true };
};

const connectByCode: Handler<
  Fields<'preCheck' | 'upUnitId' | 'upUniCode' | 'chainUniCode' | 'chainUnitId' | 'chainOrgId'>
> = ({ preCheck, ...ids }, session) => {
  const upstream = codedUpstream(ids, session);
  // Being supplied already is refused in the check alone. The real request goes through again, in
  // case its first answer was lost.
  if (Number(preCheck) !== 1) return connect(upstream, session);
  const { name, supplies } = upstream;
  if (isSupplied(upstream, session)) {
    refuse(supplies === 'link' ? `本店已与${name}建立批零连接` : `所有门店均已加入${name}`);
  }
  return { val: true, name, type: supplies };
};

/** What an upstream has sent to the caller's shop and nobody has taken in. */
const countWaiting = ({ id }: Upstream, session: Session) =>
  waitingDistributions(session).filter(({ upstream }) => upstream.id === id).length;

const unlink: Handler<Fields<'chainUniCode' | 'consent'>> = (form, session) => {
  const link = upstreamsOf(session, 'link').find(
    ({ chainUniCode }) => chainUniCode === String(form.chainUniCode),
  );
  // The answer to an earlier try may have been lost.
  if (!link) return { val: 0 };
  // Counted before the link is left, since the owner must know the number to decide.
  const num = countWaiting(link, session);
  // An empty list asks nothing, so a link without waiting deliveries ends at once.
  askFirst(num ? [`还有${num}张单据未入库，解除后只能扫码入库`] : [], form);
  leaveUpstream(link, session);
  tellUpstream(link, 'chainLinkUnbind', '批零连接已解除', session);
  return { val: 1 };
};

/** An upstream as a supplier, and who stands for it in the shop's own books. */
function supplierRow({ id, name, chainUniCode, suppId }: Upstream, session: Session) {
  // Two ids meet here: the upstream's `suppId` points to the supplier in the books, but the row's
  // `suppId` is the upstream's own id, which the binding methods expect back.
  const own = find('sc_org_supp', suppId, session);
  const isBound = own?.flag === 1;
  return {
    id,
    suppId: id,
    suppName: name,
    chainUniCode,
    boundFlag: isBound ? 1 : 0,
    ...(isBound && {
      localSuppId: own.id,
      localSuppName: maySee(Generals.provider, session) ? own.name : '',
    }),
  };
}

const listSuppliers: HandlerOf<'vx-rofa-chain-supp-list', 'boundFlag'> = (
  { chainUniCode, boundFlag },
  session,
) => {
  // `boundFlag` is worked out in the row, so it can be filtered only afterwards. It is compared
  // with undefined because 0 is a real choice: the unbound ones.
  const rows = unitUpstreams(session)
    .filter((one) => !chainUniCode || one.chainUniCode === String(chainUniCode))
    .map((one) => supplierRow(one, session))
    .filter((row) => boundFlag === undefined || row.boundFlag === Number(boundFlag));
  return { rows, total: rows.length };
};

/** Whether another supplier may stand for an upstream. */
function checkUnbind({ suppId }: Fields<'suppId'>, session: Session) {
  const upstream = get('upstream', suppId, session) as Upstream;
  // A missing or stopped supplier has nothing to protect here, so the receipts are checked just
  // for a working one.
  if (find('sc_org_supp', upstream.suppId, session)?.flag === 1) {
    checkRebinding(upstream.upUniCode, session);
  }
  return upstream;
}

const bind: HandlerOf<'vx-rofa-chain-supp-bind'> = ({ suppId, localSuppId }, session) => {
  const { upUniCode, suppId: former } = get('upstream', suppId, session) as Upstream;
  // Choosing the same supplier again changes nothing and skips the checks, so a repeated request
  // succeeds.
  if (former === Number(localSuppId)) return { val: former };
  return { val: bindSupplier(upUniCode, localSuppId, session) };
};

/**
 * Agreeing to an upstream is the owner's own decision, while links and suppliers follow the right
 * to the settings. Asking for an invitation or for the state of the link needs neither.
 */
export default {
  'vx-rofa-chain-invite-get': invitation,
  'vx-rofa-chain-invite-answer': allow(bossOnly, answerInvitation),
  'vx-rofa-chain-invite-connect': allow(bossOnly, connectByCode),
  'vx-rofa-chain-link-isConnected': (_form, session) => ({
    val: upstreamsOf(session, 'link').length > 0,
  }),
  'vx-rofa-chain-link-list': allow(setting, (_form, session) => {
    const links = upstreamsOf(session, 'link');
    const rows = links.map(({ id, chainUniCode, name }) => ({
      id,
      chainUniCode,
      chainOrgName: name,
    }));
    return { rows, total: rows.length };
  }),
  'vx-rofa-chain-link-unbind': allow(setting, unlink),
  'vx-rofa-chain-supp-list': allow(setting, listSuppliers),
  'vx-rofa-chain-supp-verifyUnBind': allow(setting, (form, session) => ({
    val: checkUnbind(form, session).id,
  })),
  'vx-rofa-chain-supp-bind': allow(setting, bind),
} satisfies Handlers;
