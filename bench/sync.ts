import { fillLogin, openLogin } from '../e2e/login';
import { openLargeShop } from './shop/openLargeShop';

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Microseconds of the processor's time, which others on the machine don't lengthen. */
  tdur?: number;
  args: { name?: string };
}

const { browser, page, close } = await openLargeShop();
await openLogin(page);
await page.getByRole('button', { name: '密码登录', exact: true }).click();
await fillLogin(page);
await page.getByText('数据同步中').waitFor({ timeout: 60_000 });

await browser.startTracing(page, { categories: ['toplevel'] });
const start = performance.now();
await page.getByText('同步完成').waitFor({ timeout: 300_000 });
const seconds = (performance.now() - start) / 1000;
const trace = await browser.stopTracing();

const { traceEvents }: { traceEvents: TraceEvent[] } = JSON.parse(trace.toString());
const thread = ({ pid, tid }: TraceEvent) => `${pid} ${tid}`;
const pages = traceEvents.filter(({ args }) => args.name === 'CrRendererMain').map(thread);
const longest = traceEvents
  .filter((event) => event.name.endsWith('::RunTask') && pages.includes(thread(event)))
  .map(({ tdur = 0 }) => tdur / 1000)
  .sort((a, b) => b - a);
console.log(`first sync of 100,000 rows   ${seconds.toFixed(1)} s`);
console.log(`its longest task             ${longest[0].toFixed(0)} ms   limit 50 ms`);

await close();
