import { makeAutoObservable, observableRef, runInAction } from 'mobx';

/** A choice that is kept as soon as it is made. What is refused goes back to what is stored. */
export class ChoiceStore<Key extends string> {
  value?: Key = undefined;

  constructor(
    private readonly read: () => Promise<Key>,
    private readonly keep: (key: Key) => Promise<unknown>,
  ) {
    makeAutoObservable<this, 'read' | 'keep'>(this, {
      value: observableRef,
      read: false,
      keep: false,
    });
  }

  get isLoaded() {
    return this.value !== undefined;
  }

  async load() {
    const value = await this.read();
    this.show(value);
  }

  async choose(key: Key) {
    const stored = this.value;
    this.show(key);
    try {
      await this.keep(key);
    } catch (error) {
      if (this.value === key) this.show(stored);
      throw error;
    }
  }

  private show(value?: Key) {
    runInAction(() => {
      this.value = value;
    });
  }
}
