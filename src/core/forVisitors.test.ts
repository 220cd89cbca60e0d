import { expect, test } from 'vitest';
import { AppConfig } from './AppConfig';
import { CommonStore } from './CommonStore';
import { forVisitors } from './forVisitors';
import { stores } from './stores';

const own = `${AppConfig.serverUrl}/web/service`;

test.each([
  [
    'the server’s own name is told to others',
    'http://192.168.1.20:4000',
    own,
    'http://192.168.1.20:4000/web/service',
  ],
  ['a server that names none is reached as it is here', '', own, own],
  [
    'other addresses stay',
    'http://192.168.1.20:4000',
    'https://shop.example/a',
    'https://shop.example/a',
  ],
])('%s', (_case, visitorUrl, address, told) => {
  stores.commonStore = Object.assign(new CommonStore(), { visitorUrl });
  expect(forVisitors(address)).toBe(told);
});
