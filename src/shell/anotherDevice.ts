import { vi } from 'vitest';
import { kvStore } from '../platform/kvStore';

/** For tests: a device with a storage of its own, on which something is done now and then. */
export function anotherDevice() {
  const texts = new Map<string, string>();
  return async <Result>(work: () => Promise<Result>): Promise<Result> => {
    const own = [
      vi.spyOn(kvStore, 'get').mockImplementation(async (key) => texts.get(key)),
      vi.spyOn(kvStore, 'set').mockImplementation(async (key, text) => {
        texts.set(key, text);
      }),
      vi.spyOn(kvStore, 'remove').mockImplementation(async (key) => {
        texts.delete(key);
      }),
      vi.spyOn(kvStore, 'keys').mockImplementation(async () => [...texts.keys()]),
    ];
    try {
      return await work();
    } finally {
      for (const spy of own) spy.mockRestore();
    }
  };
}
