import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { captureSession } from '../core/captureSession';
import type { Json } from '../core/Json';
import { stores } from '../core/stores';
import { PrintApi } from './PrintApi';

interface Loaded {
  templates: Json[];
  isSameSession(): boolean;
}

/** The printers of the current shop with what they print. */
export class Print3TemplateManager {
  private loaded?: Loaded = undefined;
  private newest = 0;

  constructor() {
    makeAutoObservable<Print3TemplateManager, 'loaded' | 'newest'>(this, {
      loaded: observableRef,
      newest: false,
    });
  }

  /** Unset until they were loaded in this shop. */
  get templates() {
    return this.loaded?.isSameSession() ? this.loaded.templates : undefined;
  }

  async loadTemplate(): Promise<true> {
    this.newest += 1;
    const load = this.newest;
    const isSameSession = captureSession();
    const { data } = await PrintApi.fetchPrintPrinter(stores.commonStore.shopId);
    runInAction(() => {
      if (load === this.newest) this.loaded = { templates: data?.rows ?? [], isSameSession };
    });
    return true;
  }

  endSession() {
    this.newest += 1;
    this.loaded = undefined;
  }
}
