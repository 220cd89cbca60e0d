import { makeAutoObservable, observableRef } from 'mobx';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { HIDDEN } from '../../core/texts/hidden';
import { type CustomerFile, CustomerFileSvc } from '../file/CustomerFileSvc';

const CHANGES = [EventTypes.SYNC_CUSTOMER, EventTypes.CUSTOMER_AVATAR_CHANGED];

/** Whose profile it is. */
export class ProfileCustomer {
  customer?: CustomerFile['userCust'] = undefined;
  private readonly reads = new NewestRequest();

  constructor(readonly custId: number) {
    makeAutoObservable(this, { customer: observableRef, addObs: false });
  }

  get mobile(): string {
    const isSeen = PermissionSvc.hasPermission(Features.customer.checkPhone);
    return isSeen ? (this.customer?.mobile ?? '') : HIDDEN;
  }

  load() {
    return this.reads.apply(CustomerFileSvc.load(this.custId), ({ userCust }) => {
      this.customer = userCust;
    });
  }

  /** Follows what others change, until the function that it gives is called. */
  addObs() {
    let isOpen = true;
    // Whoever has left his page asks for nothing more: he may have been deleted.
    const read = async () => {
      if (isOpen) await this.load();
    };
    const load = () => loadInBackground(read);
    for (const change of CHANGES) EventBus.on(change, load);
    return () => {
      isOpen = false;
      for (const change of CHANGES) EventBus.off(change, load);
    };
  }
}
