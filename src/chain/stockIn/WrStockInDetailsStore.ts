import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import {
  type Difference,
  type DifferenceLine,
  DistributionSvc,
  type StockInDifferences,
} from './DistributionSvc';

export interface DifferenceGroup extends DifferenceLine {
  details: Difference[];
}

/** What a wholesaler or the head office has changed of a bill since it was taken in. */
export class WrStockInDetailsStore {
  dataSource?: { main: StockInDifferences['main']; details: DifferenceGroup[] } = undefined;

  constructor() {
    makeAutoObservable(this, { dataSource: observableRef });
  }

  async fetchBillDetails(params: object) {
    const { data } = await DistributionSvc.differences({ jsonParam: { ...params } });
    const { main, details } = data;
    runInAction(() => {
      this.dataSource = { main, details: this.formatDetails(details) };
    });
  }

  formatDetails(lines: DifferenceLine[]): DifferenceGroup[] {
    const groups = new Map<number, DifferenceGroup>();
    for (const line of lines) {
      const { chainSpuId, color, size, beforeNum, afterNum, beforePrice, afterPrice } = line;
      const detail = { color, size, beforeNum, afterNum, beforePrice, afterPrice };
      const group = groups.get(chainSpuId);
      if (group) group.details.push(detail);
      else groups.set(chainSpuId, { ...line, details: [detail] });
    }
    return [...groups.values()];
  }
}
