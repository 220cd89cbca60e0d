import { makeAutoObservable, observableRef } from 'mobx';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { HIDDEN } from '../core/texts/hidden';
import { t } from '../core/texts/i18n';
import { arrearsTitle } from './arrearsTitle';
import { PartyList } from './PartyList';
import { seesPartyMoney } from './seesPartyMoney';
import { TargetType } from './TargetType';

declare module '../core/stores' {
  interface Stores {
    partyLists: PartyListsStore;
  }
}

export interface SumBarItem {
  key: string;
  title: string;
  value: number | string;
  unit?: string;
}

/** The lists of customers and suppliers, which all screens share. */
export class PartyListsStore {
  /** The kind on show. */
  targetType: TargetType = TargetType.customer;
  customer = new PartyList(TargetType.customer);
  supplier = new PartyList(TargetType.supplier);

  constructor() {
    makeAutoObservable(this, { customer: observableRef, supplier: observableRef });
  }

  setTargetType(type: TargetType) {
    // Its next page would be added to a list that is loaded anew when it is shown again.
    if (type !== this.targetType) this[this.targetType].drop();
    this.targetType = type;
  }

  get customerSumBarDataSource(): SumBarItem[] {
    const { balance = 0, arrears = 0, score = 0, count = 0 } = this.customer.sumInfo;
    const { curMoneyUnit: unit, useScore } = stores.commonStore;
    const isVisible = PermissionSvc.hasPermission(Features.customer.balanceSum);
    const seesMoney = seesPartyMoney(TargetType.customer);
    const shown = (value: number) => (isVisible ? value : HIDDEN);
    const money = (value: number) => (seesMoney ? value : HIDDEN);
    return [
      { key: 'balance', title: t('spareMoney'), value: money(balance), unit },
      { key: 'arrears', title: arrearsTitle(this.customer.sumInfo), value: money(arrears), unit },
      ...(useScore ? [{ key: 'score', title: t('score'), value: shown(score) }] : []),
      { key: 'count', title: t('cusAllNum'), value: count, unit: t('person') },
    ];
  }

  get supplierSumBarDataSource(): SumBarItem[] {
    const { sumInfo } = this.supplier;
    const { balance = 0, arrears = 0 } = sumInfo;
    const { curMoneyUnit: unit } = stores.commonStore;
    const isVisible = seesPartyMoney(TargetType.supplier);
    const shown = (value: number) => (isVisible ? value : HIDDEN);
    return [
      { key: 'balance', title: t('paidAhead'), value: shown(balance), unit },
      { key: 'arrears', title: arrearsTitle(sumInfo, 'oweSupplier'), value: shown(arrears), unit },
    ];
  }

  /** Brings a list up to date after a party in it was changed. Never rejects: what fails is read later. */
  renewParty(id: number | string, type: TargetType) {
    return this[type].renew(id);
  }

  /** Nothing of the former user or shop remains. */
  endSession() {
    this.customer.drop();
    this.supplier.drop();
    this.targetType = TargetType.customer;
    this.customer = new PartyList(TargetType.customer);
    this.supplier = new PartyList(TargetType.supplier);
  }
}
