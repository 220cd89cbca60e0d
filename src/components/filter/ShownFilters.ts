import { makeObservable, observableRef, runInAction } from 'mobx';
import { AppStorage } from '../../core/AppStorage';
import { showSlideConfig } from './SlideConfigModal';
import type { SlideFilterItem } from './SlideFilterItem';

/** One class or several: the device's preferences say which, and it is the same filter. */
const nameOf = (key: string) => (key === 'classIds' ? 'classId' : key);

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

  private has = (key: string) => this.keys?.map(nameOf).includes(nameOf(key)) ?? true;

  among(items: readonly SlideFilterItem[]) {
    return items.filter(({ key }) => this.has(key));
  }

  /** The values of a panel without those of filters that it no longer shows. */
  without(values: Record<string, unknown>): Record<string, unknown> {
    return Object.fromEntries(Object.entries(values).filter(([key]) => this.has(key)));
  }

  /** Lets the user choose among all filters of the panel. */
  choose(items: readonly SlideFilterItem[], onChosen?: () => void) {
    showSlideConfig({
      items: items.map((item) => ({ ...item, uiShow: this.has(item.key) })),
      storageKey: this.storageKey,
      onUpdateCompleted: () => this.load().then(onChosen),
    });
  }
}
