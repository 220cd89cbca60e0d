/*
 * Merges what the method files export into one table by name. This happens on import, so a file
 * without methods, a name given twice or a write without a right stops the start, not a later
 * request.
 */
import type { Handler } from './core/people/session';
import { methodFiles } from './methodFiles';

type MethodFile = { default?: Record<string, Handler> };

/** All methods by name; a file in `methods/` adds its own by lying there. */
export function collectMethods(files: Record<string, MethodFile>) {
  const methods: Record<string, Handler> = {};
  for (const [file, { default: own }] of Object.entries(files)) {
    if (!own) throw new Error(`${file} exports no methods`);
    for (const [name, handler] of Object.entries(own)) {
      if (name in methods) throw new Error(`${name} is defined twice, also in ${file}`);
      // Reading methods may go without `isAllowed`.
      if (handler.writes && !handler.isAllowed) {
        throw new Error(`${name} in ${file} doesn't say who may call it: allow(right, …)`);
      }
      methods[name] = handler;
    }
  }
  return methods;
}

export const methods = collectMethods(methodFiles as Record<string, MethodFile>);
