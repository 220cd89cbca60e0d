import { doMd } from '../../net/doMd';
import type { EventName } from './EventName';

/** Records what the user did. Callers neither wait for it nor see a failure. */
export function track(name: keyof typeof EventName, properties: unknown = {}) {
  doMd({ name, properties });
}
