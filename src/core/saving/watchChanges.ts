import { computed } from 'mobx';

/** By these a page knows whether it has to ask before it closes. */
const ASKED = /\.(hasChanges|hasUnsavedClass|isDirty|dirty|dataHasEdit|changed)$/;

/**
 * For tests: stores are watched as a page watches them. It knows what they said last, and hears only of what
 * they can observe: without that it would ask whether to leave what was just saved.
 */
export function watchChanges() {
  Object.defineProperty(Object.getPrototypeOf(computed(() => 0)), 'keepAlive_', {
    get(this: { name_: string }) {
      return ASKED.test(this.name_);
    },
    set: () => undefined,
  });
}
