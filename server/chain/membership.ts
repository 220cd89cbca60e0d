import type { Session } from '../core/people/session';
import { initials } from '../core/places/pinyin';
import { rows } from '../core/records/db';
import { get, insert, type Rec, records, update } from '../core/records/record';
import { joined, quoted } from '../core/texts/say';
import { asUnit } from './chainPartners';
import { tellBosses } from './tellBosses';
import { asUpstream, buyerAt, joinUpstream, type UpstreamType } from './upstreams';

/** A business that supplies others. Nobody can be joined to one that doesn't. */
export interface Supplying extends Rec<'unit'> {
  name: string;
  uniCode: string;
  supplies: UpstreamType;
}

export const supplyingUnits = () =>
  rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'unit' AND flag = 1
     AND json_extract(data, '$.supplies') IS NOT NULL`,
  ).map(({ data }) => JSON.parse(data) as Supplying);

/** A shop that wants to join, with the name by which the head office is to know it. */
export interface JoiningShop {
  shopId: number;
  shopName: string;
}

/** Shops of a business that wait until the head office of a chain admits them. */
export interface JoinRequest extends Rec<'joinRequest'> {
  upUnitId: number;
  /** What the business calls itself there. */
  rofaName: string;
  shops: JoiningShop[];
}

export const joinRequests = (session: Session) =>
  records('joinRequest', { flag: 1 }, session) as JoinRequest[];

export const requestTo = (upUnitId: number, session: Session) =>
  joinRequests(session).find((request) => request.upUnitId === upUnitId);

/** Those of all businesses that one head office has to answer. */
export const requestsFor = (upUnitId: number) =>
  rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'joinRequest' AND flag = 1
     AND json_extract(data, '$.upUnitId') = ? ORDER BY id`,
    upUnitId,
  ).map(({ data }) => JSON.parse(data) as JoinRequest);

type Joining = Pick<JoinRequest, 'upUnitId' | 'rofaName' | 'shops'>;

/** Puts shops below a head office, which knows them by the names that they gave. */
export function admitShops({ upUnitId, rofaName, shops }: Joining, session: Session) {
  const ids = shops.map(({ shopId }) => shopId);
  const upstream = joinUpstream('chain', upUnitId, ids, session);
  for (const { shopId, shopName } of shops) {
    const userName = joined(rofaName, shopName);
    const names = { userName, namePy: initials(userName) };
    const { id } = buyerAt(upstream, session, shopId);
    update('sc_user_cust', id, names, asUpstream(upstream, session));
  }
}

/** The head office admits shops or doesn't, and their owner reads of it. */
export function answerJoinRequest(request: JoinRequest, isAdmitted: boolean, session: Session) {
  const { id, unitId, shopId, upUnitId, shops } = request;
  const joining = asUnit(unitId, shopId, session);
  const { name, uniCode } = get('unit', upUnitId, { unitId: upUnitId });
  if (isAdmitted) admitShops(request, joining);
  update('joinRequest', id, { flag: 0 }, joining);
  const names = shops.map(({ shopName }) => shopName).join('、');
  const message = {
    title: isAdmitted ? '已加入连锁' : '加入连锁未通过',
    content: `${quoted(name)}：${names}`,
    tagOne: 'joinChainAuditCompleted',
    body: { chainUniCode: uniCode },
  };
  tellBosses(message, joining);
}

/** An upstream would like to supply another business, whose owner is asked. */
export interface Invitation extends Rec<'invitation'> {
  upUnitId: number;
  isAccepted?: boolean;
}

export const invitations = (session: Session) => records('invitation', {}, session) as Invitation[];

export function invite(upUnitId: number, session: Session) {
  const isWaiting = invitations(session).some(
    (invitation) => invitation.flag === 1 && invitation.upUnitId === upUnitId,
  );
  if (!isWaiting) insert('invitation', { upUnitId }, session);
}

/** Who was invited needn't be admitted. */
export const isInvitedBy = (upUnitId: number, session: Session) =>
  invitations(session).some((one) => one.upUnitId === upUnitId && one.isAccepted);
