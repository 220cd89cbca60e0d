import { expect, test, vi } from 'vitest';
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

test('one listener hears several events until it is ended', () => {
  const heard = vi.fn();
  const end = EventBus.on([EventTypes.SYNC_SALE, EventTypes.SYNC_PURCHASE], heard);
  EventBus.emit(EventTypes.SYNC_SALE, { id: 1 });
  EventBus.emit(EventTypes.SYNC_PURCHASE);
  expect(heard.mock.calls).toEqual([[{ id: 1 }], [undefined]]);
  end();
  EventBus.emit(EventTypes.SYNC_SALE);
  EventBus.emit(EventTypes.SYNC_PURCHASE);
  expect(heard).toHaveBeenCalledTimes(2);
});
