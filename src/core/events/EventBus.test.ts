import { expect, test } from 'vitest';
import { EventBus } from './EventBus';
import { EventTypes } from './EventTypes';

test('listeners hear what is said while they listen', () => {
  const heard: unknown[] = [];
  const first = (payload: unknown) => {
    heard.push(['first', payload]);
    EventBus.off(EventTypes.BILL_AGAIN, first);
  };
  const second = (payload: unknown) => heard.push(['second', payload]);
  EventBus.emit(EventTypes.BILL_AGAIN, false);
  EventBus.on(EventTypes.BILL_AGAIN, first);
  EventBus.addListener(EventTypes.BILL_AGAIN, second);
  EventBus.removeListener(EventTypes.SYNC_SALE, second);
  EventBus.emit(EventTypes.BILL_AGAIN, true);
  EventBus.emit(EventTypes.BILL_AGAIN);
  expect(heard).toEqual([
    ['first', true],
    ['second', true],
    ['second', undefined],
  ]);
});
