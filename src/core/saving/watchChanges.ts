import { computed } from 'mobx';
import { afterAll } from 'vitest';

/** By these a page knows whether it has to ask before it closes. */
const ASKED = /\.(hasChanges|hasUnsavedClass|isDirty|dirty|dataHasEdit|changed)$/;

/**
 * A test that imports this watches stores as their pages do: what they said last stands until something has changed
 * that they observe. A store that overlooks its own save would have the page ask whether to leave what is saved.
 */
const ofComputed = Object.getPrototypeOf(computed(() => 0));
Object.defineProperty(ofComputed, 'keepAlive_', {
  configurable: true,
  get(this: { name_: string }) {
    return ASKED.test(this.name_);
  },
  set: () => undefined,
});
afterAll(() => void Reflect.deleteProperty(ofComputed, 'keepAlive_'));
