import { makeAutoObservable, observableRef } from 'mobx';
import type { Customer } from '../db/tables/Customer';
import type { Provider } from '../db/tables/Provider';

const isSet = (value: unknown) => !['', '-1', 'undefined', 'null'].includes(String(value ?? ''));

/** A customer or supplier as pickers give him to a bill. A new one is blank and stands for nobody. */
export class CustomerItem {
  /** 0 for nobody. */
  id = 0;
  name = '';
  mobile = '';
  rem = '';
  shopId?: number = undefined;

  // Of customers only.
  birthday?: string = undefined;
  rank?: number = undefined;
  typeId?: number = undefined;
  /** A fraction, 1 for none. */
  discount?: number = undefined;
  priceType?: number | string = undefined;
  /** What he owes, and what he has paid ahead, where a list has read it. */
  debt?: number = undefined;
  credit?: number = undefined;

  // Of suppliers only: the shop of this system that the supplier is, if he is one.
  targetUnitId?: number = undefined;
  targetSn?: string = undefined;
  calcPriceConfig?: string = undefined;

  // What a bill adds while it is made.
  balance?: number | string = undefined;
  storedBalance?: number | string = undefined;
  giftBalance?: number | string = undefined;
  orderRestMoney?: number | string = undefined;
  score?: number | string = undefined;
  vipId?: number = undefined;
  vipFlag?: boolean = undefined;
  haveCoup?: boolean = undefined;
  haveAct?: boolean = undefined;
  svip?: { name: string } = undefined;
  lastDays?: number = undefined;

  constructor(values: Partial<CustomerItem> = {}) {
    Object.assign(this, values);
    makeAutoObservable(this, { svip: observableRef });
  }

  static ofCustomer(customer?: Customer) {
    if (!customer) return new CustomerItem();
    const { id, userName, mobile, birthday, rem, shopId } = customer;
    return new CustomerItem({
      id,
      name: userName,
      mobile: mobile ?? '',
      rem: rem ?? '',
      shopId,
      birthday,
      rank: customer.rank ?? undefined,
      typeId: customer.typeId ?? undefined,
      discount: customer.discount ?? undefined,
      priceType: customer.priceType ?? undefined,
    });
  }

  static ofProvider(provider?: Provider) {
    if (!provider) return new CustomerItem();
    const { id, name, telephone, remark, shopId, targetUnitId, targetSn, calcPriceConfig } =
      provider;
    return new CustomerItem({
      id,
      name,
      mobile: telephone ?? '',
      rem: remark ?? '',
      shopId,
      targetUnitId: targetUnitId ?? undefined,
      targetSn,
      calcPriceConfig,
    });
  }

  /** Whether the supplier is himself a shop of this system, whose goods come with his bills. */
  get isBound() {
    return isSet(this.targetUnitId) && isSet(this.targetSn);
  }
}
