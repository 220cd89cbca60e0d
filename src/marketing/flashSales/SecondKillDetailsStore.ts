import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { asSeen } from '../../core/saving/asSeen';
import type { SeenRecord } from '../../core/saving/SaveKeys';
import { ActGroupFlag } from '../activities/ActivityApi';
import { type FlashSale, type SaleFigure, SecondKillApi } from './SecondKillApi';

/** One flash sale, with what it has brought. */
export class SecondKillDetailsStore {
  sale?: FlashSale = undefined;
  figures: SaleFigure[] = [];
  /** Otherwise a poster would lead its readers nowhere. */
  isMallOpen = false;
  private readonly loads = new NewestRequest();

  constructor(readonly id: number) {
    makeAutoObservable<SecondKillDetailsStore, 'loads'>(this, {
      id: false,
      loads: false,
      sale: observableRef,
      figures: observableRef,
    });
  }

  get isOver() {
    return this.sale?.groupFlag === ActGroupFlag.ended;
  }

  get seen() {
    return { id: this.id, ver: this.sale?.ver };
  }

  end(seen: SeenRecord) {
    return asSeen(
      () => SecondKillApi.end({ jsonParam: seen }),
      () => this.load(),
    );
  }

  async load() {
    const jsonParam = { id: this.id };
    const answers = Promise.all([
      SecondKillApi.load({ jsonParam }),
      SecondKillApi.figures({ jsonParam }),
      AppMarketConfig.isMallOpen(),
    ]);
    await this.loads.apply(answers, ([sale, figures, isMallOpen]) => {
      this.isMallOpen = isMallOpen;
      this.sale = sale.data;
      this.figures = figures.data.rows ?? [];
    });
  }
}
