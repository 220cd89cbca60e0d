// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { sendCode, sentCode } from '../../../server/core/people/smsCodes';
import { ask, openTestShop } from '../../bill/testShop';
import { CardCodes } from './CardCodes';

beforeAll(() => openTestShop());
afterEach(cleanup);

test('a customer’s page has the code with which she takes her card, and nobody else’s', async () => {
  const mobiles = ['13711118881', '13711118882'];
  const [ann, bea] = mobiles.map((mobile) => {
    const { val } = ask('vx-mdm-saveCustomer', { userName: `客户${mobile}`, mobile });
    sendCode(mobile, 'card', { unitId: 1 });
    return { custId: val as number, code: sentCode(mobile, 'card') as string };
  });
  render(<CardCodes custId={ann.custId} />);
  await screen.findByText(ann.code);
  expect(screen.queryByText(bea.code)).toBeNull();
  cleanup();
  render(<CardCodes />);
  await screen.findByText(ann.code);
  await screen.findByText(bea.code);
});
