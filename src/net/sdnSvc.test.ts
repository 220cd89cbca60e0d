import { afterEach, expect, test, vi } from 'vitest';
import { crashReport } from '../platform/crashReport';
import { LineTestStore } from './LineTestStore';
import { sdnSvc } from './sdnSvc';

afterEach(() => {
  vi.restoreAllMocks();
  sdnSvc.setLinesByCode([], 'oa');
});

const OA = { domain: 'http://a/mycrm/callInterface.do', ip: 'http://1/mycrm/callInterface.do' };

function answering(...hosts: string[]) {
  return vi.spyOn(globalThis, 'fetch').mockImplementation(async (url) => {
    const status = hosts.some((host) => String(url).startsWith(host)) ? 200 : 503;
    return new Response('', { status });
  });
}

test('a group leaves its line when two of three checks fail, and tells it now and then', async () => {
  const probe = answering('http://1/');
  vi.spyOn(Math, 'random').mockReturnValue(0.19);
  sdnSvc.setLinesByCode([OA], 'oa');
  expect(sdnSvc.getCurrentUseLineByCode('oa')).toBe(OA.domain);
  await expect.poll(() => sdnSvc.getCurrentUseLineByCode('oa')).toBe(OA.ip);
  expect(probe.mock.calls.map(([url]) => String(url).replace(/\d+$/, ''))).toEqual([
    'http://a/mycrm/check.do?svc=checkSdn&tsSdnClient=',
    'http://a/mycrm/check.do?svc=checkSdn&tsSdnClient=',
    'http://1/mycrm/check.do?svc=checkSdn&tsSdnClient=',
  ]);
  await expect
    .poll(() => crashReport.reports.at(-1))
    .toMatchObject({ message: `sdn线路切换[${OA.ip}]`, fingerprint: [OA.ip] });
});

test('a healthy line stays', async () => {
  const probe = answering('http://');
  sdnSvc.setLinesByCode([OA], 'oa');
  await expect.poll(() => probe.mock.calls.length).toBe(2);
  expect(sdnSvc.getCurrentUseLineByCode('oa')).toBe(OA.domain);
});

test('the line test shows each address of the groups that have one', () => {
  answering('http://');
  sdnSvc.setLinesByCode([OA], 'oa');
  const store = new LineTestStore();
  store.loadLineGroups();
  expect(store.lineGroups.map(({ code }) => code)).toEqual(['confc', 'oa', 'amkt']);
  store.setTimes(OA.ip, 'oa', 35);
  store.setTimes('http://unknown/', 'oa', 99);
  expect(store.lineGroups[1].lineList).toEqual([
    { lineUrl: OA.domain, times: 0, isUse: true },
    { lineUrl: OA.ip, times: 35, isUse: false },
  ]);
});
