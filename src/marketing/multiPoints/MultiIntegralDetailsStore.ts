/*
 * Fetches the activity with a given id and keeps it as one observable reference, so observers
 * react when a load replaces the whole object, not when a field inside it is altered.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { type MultiPointsActivity, multiPointsApi } from './multiPointsApi';

/** One activity as it is on the server. */
export class MultiIntegralDetailsStore {
  activity?: MultiPointsActivity = undefined;
  private readonly loads = new NewestRequest();

  constructor(readonly id: number) {
    makeAutoObservable<MultiIntegralDetailsStore, 'loads'>(this, {
      id: false,
      activity: observableRef,
      loads: false,
    });
  }

  async load() {
    const request = multiPointsApi.get({ jsonParam: { id: this.id } });
    await this.loads.apply(request, ({ data }) => {
      this.activity = data;
    });
  }
}
