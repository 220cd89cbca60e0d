import { makeObservable, observableRef, runInAction } from 'mobx';
import { AppStorage } from '../../core/AppStorage';
import { showSlideConfig } from './SlideConfigModal';
import type { SlideFilterItem } from './SlideFilterItem';

/** Which of its filters a panel shows, as the device keeps it. None at all is a choice too. */
export class ShownFilters {
  private keys?: readonly string[] = undefined;

  constructor(readonly storageKey: string) {
    makeObservable<this, 'keys'>(this, { keys: observableRef });
  }

  async load() {
    const keys = await AppStorage.load({ key: this.storageKey }).catch(() => undefined);
    if (!Array.isArray(keys)) return;
    runInAction(() => {
      this.keys = keys;
    });
  }

  private has = ({ key }: SlideFilterItem) => this.keys?.includes(key) ?? true;

  among(items: readonly SlideFilterItem[]) {
    return items.filter(this.has);
  }

  /** The values of a panel without those of filters that it no longer shows. */
  without(values: Record<string, unknown>): Record<string, unknown> {
    return Object.fromEntries(
      Object.entries(values).filter(([key]) => this.keys?.includes(key) ?? true),
    );
  }

  /** Lets the user choose among all filters of the panel. */
  choose(items: readonly SlideFilterItem[], onChosen?: () => void) {
    showSlideConfig({
      items: items.map((item) => ({ ...item, uiShow: this.has(item) })),
      storageKey: this.storageKey,
      onUpdateCompleted: () => this.load().then(onChosen),
    });
  }
}
