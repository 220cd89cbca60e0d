import { appendFileSync, existsSync, readFileSync } from 'node:fs';
import { afterAll } from 'vitest';

type Answer = { cached?: boolean; tmp?: string };
type Fetch = (url: string, importer: unknown, environment: string, options: object) => unknown;

declare const __vitest_worker__: { rpc: { fetch: Fetch } };

/** Its source map is twice as long as the code: only a stack trace reads it, as the second one. */
function codeFirst({ tmp, cached, ...answer }: Answer) {
  if (!tmp) return answer;
  let isRead = false;
  return {
    ...answer,
    get code() {
      const text = readFileSync(tmp);
      const end = isRead ? -1 : text.lastIndexOf('\n//# sourceMappingSource=');
      isRead = true;
      return text.toString('utf8', 0, end < 0 ? text.length : end);
    },
  };
}

/**
 * Each test file has a process of its own, which asks the runner for each of a thousand modules, one
 * by one. Other files of the same run have asked for most of them, and leave the answers in a list.
 */
const list = process.env.TEST_MODULES;
if (list) {
  const lines = existsSync(list) ? readFileSync(list, 'utf8').split('\n') : [];
  // Another process may be writing the last line.
  const known = new Map<string, Answer>(lines.slice(0, -1).map((line) => JSON.parse(line)));
  const { rpc } = __vitest_worker__;
  const news: string[] = [];
  const fetch: Fetch = async (url, importer, environment, ...options) => {
    const key = `${environment} ${url}`;
    const former = known.get(key);
    if (former) return codeFirst(former);
    const answer = await rpc.fetch(url, importer, environment, ...options);
    // Other addresses depend on who imports them.
    if (url.startsWith('/')) {
      news.push(`${JSON.stringify([key, { ...(answer as Answer), invalidate: false }])}\n`);
    }
    return answer;
  };
  __vitest_worker__.rpc = new Proxy(rpc, {
    get: (target, name) => (name === 'fetch' ? fetch : Reflect.get(target, name)),
  });
  afterAll(() => appendFileSync(list, news.join('')));
}
