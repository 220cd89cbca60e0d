import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { Agent, request } from 'node:http';
import { get as getSecurely, Agent as SecureAgent } from 'node:https';
import { platform, tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from './core/people/session';
import { copyDemoShop } from './demo/demoShop';
import { demoLogins } from './demo/seed';

/** `STRANGERS=120` lets them stay for two minutes. */
const LASTING_MS = Number(process.env.STRANGERS ?? 20) * 1000;

const folder = mkdtempSync(join(tmpdir(), 'quillo-strangers-'));
const staticDir = join(folder, 'dist');
const running: ChildProcess[] = [];

beforeAll(() => {
  mkdirSync(staticDir);
  writeFileSync(join(staticDir, 'index.html'), '<p>shop</p>');
  writeFileSync(join(staticDir, 'photo.png'), Buffer.alloc(60_000));
  writeFileSync(join(staticDir, 'app.js'), `"${'quillo'.repeat(800_000)}"`);
});
afterAll(() => {
  for (const child of running) child.kill('SIGKILL');
  rmSync(folder, { recursive: true, maxRetries: 5 });
});

function start(parameters: string[], stdio: ('ignore' | 'pipe' | 'inherit' | 'ipc')[]) {
  const child = spawn(process.execPath, ['--import', 'tsx', ...parameters], { stdio });
  running.push(child);
  return child;
}

interface Sample {
  time: number;
  /** How long the server has worked so far. */
  workedMs: number;
  memory: number;
}

/** The shop's server as a process of its own, which tells how it gets on. */
async function openShop() {
  const dbFile = copyDemoShop(folder, { styles: 12, customers: 5, sales: 0 });
  const options = JSON.stringify({ port: 0, dbFile, staticDir, isOpen: true });
  const program = `require('./server/main.ts').startServer(${options}).then(({ port, securePort }) =>
    setInterval(() => {
      const { user, system } = process.cpuUsage();
      const [workedMs, memory] = [(user + system) / 1000, process.memoryUsage.rss()];
      process.send({ port, securePort, time: Date.now(), workedMs, memory });
    }, 50))`;
  const child = start(['--eval', program], ['ignore', 'ignore', 'pipe', 'ipc']);
  let written = '';
  child.stderr?.on('data', (text) => {
    written += text;
  });
  const samples: Sample[] = [];
  child.on('message', (sample: Sample) => samples.push(sample));
  const ended = once(child, 'exit').then(() => {
    throw new Error(`The server has ended: ${written}`);
  });
  const [{ port, securePort }] = await Promise.race([once(child, 'message'), ended]);
  return { port, securePort, samples, ended, written: () => written };
}

const kept = new Agent({ keepAlive: true });

const post = (port: number, form: Form, agent: Agent | false = kept) =>
  new Promise<Form>((resolve, reject) => {
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
    const options = { host: '127.0.0.1', port, path: '/api.do', method: 'POST', headers, agent };
    request(options, (response) => {
      let text = '';
      response.on('data', (part) => {
        text += part;
      });
      response.on('end', () => resolve(JSON.parse(text)));
    })
      .on('error', reject)
      .end(new URLSearchParams(form).toString());
  });

interface Wait {
  from: number;
  to: number;
}

/** On a busy machine the till also waits for others than the server, which doesn't work meanwhile. */
function waitedForServer({ from, to }: Wait, samples: Sample[]) {
  const before = samples.findLast(({ time }) => time <= from) ?? samples[0];
  const after = samples.find(({ time }) => time >= to) ?? (samples.at(-1) as Sample);
  return Math.min(to - from, after.workedMs - before.workedMs);
}

// Each stranger has an address of his own, and a Mac has only one of them.
test.skipIf(platform() === 'darwin')(
  'tills sell on beside strangers who break off, end nothing, read nothing and ask for everything at once',
  async () => {
    const { port, securePort, samples, ended, written } = await openShop();
    const [{ account: mobile, password }] = demoLogins;
    const logIn = () =>
      post(port, { apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password }, false);
    const { sessionId } = (await logIn()).data;
    const ask = (apiKey: string, jsonParam: unknown) =>
      post(port, { apiKey, sessionId, jsonParam: JSON.stringify(jsonParam) });
    const [sku] = (await ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 })).data.rows;
    const [account] = (await ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 })).data.rows;
    const { tenantSpuId, colorId, sizeId } = sku;
    const line = { tenantSpuId, colorId, sizeId, num: 1, price: 50, realPrice: 50, money: 50 };
    const payway = { typeId: 1, accountId: account.id, money: 50, payFlag: 1, tallyType: 1 };

    const parameters = [port, securePort, LASTING_MS].map(String);
    const strangers = start(
      ['server/testStrangers.ts', ...parameters],
      ['ignore', 'inherit', 'inherit'],
    );
    const waits: Wait[] = [];
    const sell = async () => {
      for (let number = 0; strangers.exitCode === null; number += 1) {
        const main = { hashKey: `till ${number}`, compId: 0, totalMoney: 50 };
        const form = { isPend: 0, main, details: [line], payways: [payway], fin: { balance: 0 } };
        const from = Date.now();
        const { code, msg } = await ask('vx-rofa-saveBill', form);
        expect({ code, msg }).toEqual({ code: 0, msg: '' });
        waits.push({ from, to: Date.now() });
        await pause(50);
      }
    };
    const logins: Wait[] = [];
    const comeToWork = async () => {
      while (strangers.exitCode === null) {
        const from = Date.now();
        expect((await logIn()).code).toBe(0);
        logins.push({ from, to: Date.now() });
        await pause(500);
      }
    };
    await Promise.race([Promise.all([sell(), comeToWork()]), ended]);
    const longest = (all: Wait[]) => Math.max(...all.map((wait) => waitedForServer(wait, samples)));
    const memory = Math.max(...samples.map((sample) => sample.memory)) / 1e6;
    expect(strangers.exitCode).toBe(0);
    expect(longest(waits)).toBeLessThan(1_000);
    expect(memory).toBeLessThan(500);
    expect(longest(logins)).toBeLessThan(10_000);
    expect(written()).toContain('ECONNRESET');
  },
);

test('browsers that keep their encrypted connections get one file after another', async () => {
  const { securePort, ended } = await openShop();
  const agent = new SecureAgent({ keepAlive: true, maxSockets: 6, rejectUnauthorized: false });
  const read = (path: string) =>
    new Promise((resolve, reject) => {
      const options = { host: '127.0.0.1', port: securePort, path, agent };
      getSecurely(options, (response) => response.on('end', resolve).resume()).on('error', reject);
    });
  const browse = async () => {
    for (let file = 0; file < 100; file += 1) await read(file % 2 ? '/' : '/photo.png');
  };
  await Promise.race([Promise.all(Array.from({ length: 6 }, browse)), ended]);
  agent.destroy();
});
