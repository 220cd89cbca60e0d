import { makeAutoObservable, observableRef } from 'mobx';
import type { Json } from '../../core/Json';
import type { BillType } from '../BillType';
import { convertToAccountType, UN_PAY_ONLINE_TYPEID } from '../PayTypes';

const ONLINE = 2;

/** A saved bill as lists and detail screens load it, and as an editor takes it up. */
export class BillModel {
  main: Json;
  billType?: BillType = undefined;
  /** 1 for a suspended bill. */
  isPend = 0;
  details: Json[] = [];
  payways: Json[] = [];
  fin?: Json = undefined;
  specials: Json[] = [];
  referralReward: Json = {};
  /** Search words that a list marks. */
  matchedTokens: string[] = [];
  scoreDigest: string[] = [];
  acts?: Json[] = undefined;
  coups?: Json[] = undefined;
  logis?: Json = undefined;
  useGiftPay?: number = undefined;
  pendId?: number = undefined;
  paramSnapshot?: Json = undefined;
  billGivenCoupons?: Json[] = undefined;
  /** Of a suspended bill: what its editor needs to go on as it was. */
  draftNotes?: Json = undefined;

  constructor(main: Json) {
    this.main = main;
    makeAutoObservable(this, {
      main: observableRef,
      details: observableRef,
      payways: observableRef,
      fin: observableRef,
      specials: observableRef,
      acts: observableRef,
      coups: observableRef,
      logis: observableRef,
      paramSnapshot: observableRef,
      billGivenCoupons: observableRef,
      draftNotes: observableRef,
    });
  }

  /** Takes over the whole bill as the server gives it for one bill. */
  applyDetail(bill: Json) {
    this.specials = bill.specials ?? [];
    this.details = bill.details ?? [];
    this.fin = bill.fin;
    this.payways = bill.payways ?? [];
    this.isPend = bill.isPend ?? 0;
    this.useGiftPay = bill.useGiftPay;
    this.pendId = bill.pendId;
    this.logis = bill.logis;
    this.acts = bill.acts;
    this.coups = bill.coups;
    this.scoreDigest = bill.scoreDigest ?? [];
    this.paramSnapshot = bill.paramSnapshot;
    this.draftNotes = bill.draftNotes;
    const main = { ...this.main, ...bill.main, payMoney: bill.fin?.payMoney };
    this.billGivenCoupons = bill.billGivenCoupons?.map((coupon: Json) => ({
      ...coupon,
      num: 1,
      key: coupon.id,
      billNo: main.billNo,
      billFlag: main.flag,
    }));
    this.main = { ...withoutOnlinePay(main), ...onlinePayOf(this.payways) };
  }
}

function withoutOnlinePay({ onlinePayMoney, onlinePayType, onlinePayFlag, ...main }: Json) {
  return main;
}

function onlinePayOf(payways: Json[]) {
  const payway = payways.findLast(({ tallyType }) => tallyType === ONLINE);
  if (!payway) return;
  const { money, payFlag, typeId } = payway;
  return {
    onlinePayMoney: money,
    onlinePayFlag: payFlag,
    onlinePayType: typeId === UN_PAY_ONLINE_TYPEID ? typeId : convertToAccountType(typeId),
  };
}
