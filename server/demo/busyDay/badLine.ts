import { ALREADY_SAVED } from '../../../src/net/alreadySaved';
import { seededRandom } from '../../core/random';
import type { Worker } from './busyShop';

type Post = Worker['post'];
type Request = Required<Parameters<Post>>;

const reworded = ({ main, ...form }: { main?: object }) =>
  main ? { ...form, main: { ...main, rem: '再试' } } : { ...form, rem: '再试' };

/**
 * A line on which answers get lost, and requests arrive once more when nobody thinks of them. Whoever hears
 * nothing sends his form again, as it was or changed, from the same device or from his other one; at times
 * the server was started anew meanwhile.
 */
export function badLine(seed: number, restart: () => void) {
  const random = seededRandom(seed);
  let late: (() => void)[] = [];

  function save(own: Post, other: Post, [method, form, fields]: Request) {
    const first = own(method, form, fields);
    if (random.chance(0.4)) return first;
    // A refusal leaves nothing, and may no longer hold when the same request comes again.
    const isDone = first.code === 0;
    if (isDone && random.chance(0.2)) late.push(() => own(method, form, fields));
    if (random.chance(0.2)) restart();
    const again = random.pick([own, other]);
    if (!isDone || random.chance(0.7)) return again(method, form, fields);
    const second = again(method, reworded(form as object), fields);
    // It names what was saved.
    return second.code === ALREADY_SAVED ? { ...second, code: 0 } : second;
  }

  return {
    /** Puts the line between somebody and the server. He has two devices. */
    connect(at: Worker, device: Worker, other: Worker) {
      const post: Post = (method, form = {}, fields = {}) => {
        const isSave = Boolean((form as { hashKey?: string }).hashKey);
        if (!isSave) return device.post(method, form, fields);
        return save(device.post, other.post, [method, form, fields]);
      };
      const ask: Worker['ask'] = (method, form, fields) => {
        const { code, msg, data } = post(method, form, fields);
        if (code !== 0) throw new Error(`${method}: ${msg}`);
        return data;
      };
      Object.assign(at, { post, ask });
    },

    /** What was on its way for hours arrives. */
    deliver() {
      const arriving = late;
      late = [];
      for (const send of arriving) send();
    },
  };
}
