import { ownerOfShop, refuse, type Session } from './people/session';
import { rows, value } from './records/db';
import { annotate, get } from './records/record';
import { say } from './texts/say';

type Unit = Pick<Session, 'unitId'>;

/** The services that a server elsewhere has behind it: what its shops hear where this one has none, and can do. */
const SERVICES = {
  sms: '短信不会发出：本机服务器没有接通短信，请打电话或用微信通知顾客',
  bank: '本机服务器没有接通银行，不能开通扫码收款。顾客扫您自己的收款码付款时，收款方式请选“微信”或“支付宝”',
  messenger:
    '本机服务器没有接通微信，会员卡不能放进微信卡包，不用提交资料。点“发送会员卡”，顾客打开链接就能领取',
  mall: '本机服务器没有线上商城，不能开通。可以把货品分享给顾客，请顾客到店购买',
  express:
    '本机服务器没有接通快递公司，不能在这里下单。请自己联系快递员取件，运单号可以写在单据备注里',
  partners: '本机服务器上只有您自己的店，没有连锁总部和批发商可以连接。进货请直接开采购单',
  reader: '本机服务器只认得小票上的二维码。没有二维码的小票，请直接开采购单录入',
  manual: '本机服务器没有这篇说明。常用操作请看首页左上角菜单里的“帮助中心”',
};

export type Service = keyof typeof SERVICES;

/** Those that tests play. */
let played: readonly Service[] = [];

export const playServices = (...services: Service[]) => {
  played = services;
};

/** What a demonstration plays: payments, and the ways of parcels. */
const PLAYED_IN_DEMONSTRATIONS: readonly Service[] = ['bank', 'express'];

/** Head offices and wholesalers that a shop can be linked with have their books on the same server. */
const hasPartners = () => Boolean(value("SELECT 1 FROM rec WHERE kind = 'unit' LIMIT 1 OFFSET 1"));

/** Whether this server gets through to a service. */
export const reaches = (service: Service, unit?: Unit) =>
  played.includes(service) ||
  (service === 'partners' && hasPartners()) ||
  (PLAYED_IN_DEMONSTRATIONS.includes(service) &&
    Boolean(unit) &&
    !get('unit', unit?.unitId, unit as Session).isOwn);

export const whyUnreached = (service: Service): string => SERVICES[service];

/** What a shop hears of the services that aren't there, by their names. */
export const unreached = (unit: Unit) =>
  Object.fromEntries(
    Object.entries(SERVICES)
      .filter(([service]) => !reaches(service as Service, unit))
      .map(([service, why]) => [service, say(why)]),
  );

/** Nothing is written, taken or promised for a service that isn't there. */
export function needService(service: Service, unit: Unit) {
  if (!reaches(service, unit)) refuse(SERVICES[service]);
}

/** A demonstration whose bills were cleared is its owner's shop, as one is that began empty. */
export function noteOwnShops() {
  const own = rows<{ id: number }>(
    `SELECT id FROM rec unit WHERE kind = 'unit' AND id IN (1, 2) AND NOT EXISTS (
       SELECT 1 FROM rec WHERE kind = 'sale' AND unitId = unit.id AND flag = 1
         AND json_extract(data, '$.hashKey') LIKE 'demo %')`,
  );
  for (const { id } of own) annotate('unit', id, { isOwn: 1 }, ownerOfShop({ unitId: id }));
}
