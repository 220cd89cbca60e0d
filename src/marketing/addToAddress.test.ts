import { expect, test } from 'vitest';
import { AppConfig } from '../core/AppConfig';
import { addToAddress } from './addToAddress';

test.each([
  [
    'an address without a query',
    'https://a.cn/page',
    'https://a.cn/page?theme=1&name=%E5%BC%A0%20%26',
  ],
  [
    'one with an anchor',
    'https://a.cn/page#top',
    'https://a.cn/page?theme=1&name=%E5%BC%A0%20%26#top',
  ],
  [
    'a query and an anchor',
    'https://a.cn/?a=1#top',
    'https://a.cn/?a=1&theme=1&name=%E5%BC%A0%20%26#top',
  ],
  [
    'a route behind the "#"',
    'https://a.cn/#/jump',
    'https://a.cn/#/jump?theme=1&name=%E5%BC%A0%20%26',
  ],
  [
    'a value with "="',
    'https://a.cn/?k=YQ==&b=',
    'https://a.cn/?k=YQ==&theme=1&name=%E5%BC%A0%20%26',
  ],
  [
    'a field that is there',
    'https://a.cn/?theme=7&b=2',
    'https://a.cn/?theme=1&b=2&name=%E5%BC%A0%20%26',
  ],
])('%s', (_which, address, expected) => {
  expect(addToAddress(address, { theme: 1, shopId: undefined, name: '张 &', empty: '' })).toBe(
    expected,
  );
});

const ownHost = AppConfig.serverUrl.replace(/^https?:\/\//, '');

test.each([
  ['our own server', `${AppConfig.serverUrl}/page`, true],
  ['the same over https', `https://${ownHost}/page`, true],
  ['somebody else', 'https://evil.cn/page', false],
  ['a name that only begins like ours', `${AppConfig.serverUrl}.evil.cn/page`, false],
  ['our name as a login elsewhere', `https://${ownHost}@evil.cn/page`, false],
  ['no address at all', 'page', false],
])('the session goes to %s: %s → %s', (_whom, address, isTold) => {
  const told = addToAddress(address, { sessionId: 's1', mktToken: 't1', theme: 1 });
  expect(told).toContain('theme=1');
  expect([told.includes('s1'), told.includes('t1')]).toEqual([isTold, isTold]);
});
