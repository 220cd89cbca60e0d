// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { DateUtl } from '../../core/numbers/DateUtl';
import { CustomerItemCell } from './CustomerItemCell';
import { CustomerRecordStore } from './CustomerRecordStore';

beforeAll(() => openTestShop());
afterEach(cleanup);

test('who is listed for his near birthday stands there with its day', async () => {
  const birthday = `1990${DateUtl.daysAgo(-2).slice(4)}`;
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '寿星', birthday });
  for (const start of ['recentBirthdays', undefined] as const) {
    const store = new CustomerRecordStore(undefined, start);
    await store.reload();
    const item = store.dataSource.find((one) => one.id === id);
    if (!item) throw new Error('He isn’t listed');
    render(<CustomerItemCell store={store} item={item} onPress={() => undefined} />);
    expect(screen.queryAllByText(`生日 ${birthday}`)).toHaveLength(start ? 1 : 0);
    cleanup();
  }
});
