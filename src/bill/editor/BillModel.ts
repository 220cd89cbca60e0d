/*
 * Keeps one bill as observable state: it starts with just a head, and applyDetail later fills in
 * the rest from a full record. That call also rebuilds the head, whose online payment fields are
 * derived from the record's payments and not taken from either head.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import type { GivenCoupon } from '../../marketing/coupons/held/GivenCoupon';
import type { BillType } from '../BillType';
import type { BillFullMain, BillFullRecord } from '../details/BillFullRecord';
import { convertToAccountType, UN_PAY_ONLINE_TYPEID } from '../PayTypes';
import { isOnline } from '../payment/onlineWays';
import type { SaleFormPayWay, SaleFormSpecial } from '../saleForm';
import type { DraftNotes, LoadedLine } from './LoadedBill';

/** A saved bill as lists and detail screens load it, and as an editor takes it up. */
export class BillModel {
  main: BillFullMain;
  billType?: BillType = undefined;
  /** 1 for a suspended bill. */
  isPend = 0;
  details: LoadedLine[] = [];
  payways: SaleFormPayWay[] = [];
  fin?: BillFullRecord['fin'] = undefined;
  specials: SaleFormSpecial[] = [];
  referralReward = {};
  /** Search words that a list marks. */
  matchedTokens: string[] = [];
  scoreDigest: string[] = [];
  acts?: BillFullRecord['acts'] = undefined;
  coups?: BillFullRecord['coups'] = undefined;
  logis?: unknown = undefined;
  useGiftPay?: number = undefined;
  pendId?: number = undefined;
  paramSnapshot?: BillFullRecord['paramSnapshot'] = undefined;
  billGivenCoupons?: GivenCoupon[] = undefined;
  /** Of a suspended bill: what its editor needs to go on as it was. */
  billGroupon?: BillFullRecord['billGroupon'] = undefined;
  draftNotes?: DraftNotes = undefined;

  constructor(main: BillFullMain) {
    this.main = main;
    // Fields marked observableRef react only to assignment; changing an object or array inside
    // them notifies nobody, so replace it whole.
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
      billGroupon: observableRef,
      draftNotes: observableRef,
    });
  }

  /** Takes over the whole bill as the server gives it for one bill. */
  applyDetail(bill: BillFullRecord) {
    // Absent lists become empty, so a repeated call keeps nothing from the previous record.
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
    this.billGroupon = bill.isPend ? bill.billGroupon : undefined;
    this.draftNotes = bill.draftNotes;
    // Head fields that the record omits keep their earlier values, but payMoney comes from fin
    // alone and turns undefined without it.
    const main = { ...this.main, ...bill.main, payMoney: bill.fin?.payMoney };
    this.billGivenCoupons = bill.billGivenCoupons?.map((coupon) => ({
      ...coupon,
      num: 1,
      key: coupon.id,
      billNo: main.billNo,
      billFlag: main.flag,
    }));
    // The old online fields must go first: without an online payment onlinePayOf returns
    // undefined, which spreads to nothing, and stale values would stay.
    this.main = { ...withoutOnlinePay(main), ...onlinePayOf(this.payways) };
  }
}

function withoutOnlinePay({
  onlinePayMoney,
  onlinePayType,
  onlinePayFlag,
  ...main
}: BillFullMain): BillFullMain {
  return main;
}

function onlinePayOf(payways: SaleFormPayWay[]) {
  // List position decides, not amount or flag: a refund listed after its payment wins.
  const payway = payways.findLast(isOnline);
  if (!payway) return;
  const { money, payFlag, typeId } = payway;
  return {
    onlinePayMoney: money,
    onlinePayFlag: payFlag,
    onlinePayType: typeId === UN_PAY_ONLINE_TYPEID ? typeId : convertToAccountType(typeId),
  };
}
