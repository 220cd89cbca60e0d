import { beforeEach, expect, test, vi } from 'vitest';
import { appLinks } from '../platform/appLinks';
import { parseLink, type WidgetAction, WidgetActionSvc } from './WidgetActionSvc';

test.each<[string, WidgetAction | undefined]>([
  ['quillo://open/action/sale_bill', { type: 'action', target: 'sale_bill', query: {} }],
  [
    'http://localhost:4000/action/sale_bill?a',
    { type: 'action', target: 'sale_bill', query: { a: '' } },
  ],
  [
    'quillo://open/parsing/index?eventType=wriConnect&name=%E5%BA%97&key=YQ==',
    {
      type: 'parsing',
      target: 'index',
      query: { eventType: 'wriConnect', name: '店', key: 'YQ==' },
    },
  ],
  [
    'quillo://browser/parsing/index/x',
    { type: 'parsing', target: 'index', query: {}, params: 'x' },
  ],
  ['quillo://open/parsing/index/x', { type: 'parsing', target: 'index', query: {} }],
  ['quillo://open/action/sale_bill?name=%E5', undefined],
  ['quillo://open', undefined],
])('the link %s', (url, action) => {
  expect(parseLink(url)).toEqual(action);
});

let open = (_url: string) => {};
const heard: string[] = [];
const handler = ({ type, target }: WidgetAction) => {
  if (type === 'action') heard.push(target);
  return type === 'action';
};

beforeEach(() => {
  heard.length = 0;
  WidgetActionSvc.handler = undefined;
  WidgetActionSvc.cacheAction = undefined;
  vi.spyOn(appLinks, 'subscribe').mockImplementation((listener) => {
    open = listener;
    return () => undefined;
  });
});

test('the link that started the application is followed once, before the login or after it', async () => {
  vi.spyOn(appLinks, 'initial').mockResolvedValue('quillo://open/action/sale_bill');
  WidgetActionSvc.start();
  await Promise.resolve();
  WidgetActionSvc.handler = handler;
  WidgetActionSvc.handler = handler;
  expect(heard).toEqual(['sale_bill']);
  // Read late, it finds the handler there.
  WidgetActionSvc.start();
  await vi.waitFor(() => expect(heard).toEqual(['sale_bill', 'sale_bill']));
  expect(WidgetActionSvc.cacheAction).toBe(undefined);
});

test('of two that wait the last counts, and one that nobody knows yet is kept', () => {
  vi.spyOn(appLinks, 'initial').mockResolvedValue(null);
  WidgetActionSvc.start();
  open('quillo://open/action/sale_bill');
  open('quillo://open/action/purchase_bill');
  WidgetActionSvc.handler = handler;
  open('quillo://open/parsing/index?eventType=wriConnect');
  expect(heard).toEqual(['purchase_bill']);
  expect(WidgetActionSvc.cacheAction?.type).toBe('parsing');
});
