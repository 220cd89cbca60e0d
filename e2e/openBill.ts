import type { Page } from '@playwright/test';
import { call } from '../server/call';
import { demoLogins } from '../server/seed';

interface Options {
  who?: (typeof demoLogins)[0];
  /** Parameters of the shop by their field in the common store. */
  common?: object;
  customer?: object;
}

/** Opens a sale of a logged-in user with the picker of goods before it. */
export async function openBill(
  page: Page,
  { who = demoLogins[0], common, customer }: Options = {},
) {
  const apiKey = 'vx-mdm-rofa-loginByPassword';
  const { data } = call({ apiKey, mobile: who.account, password: who.password, unitId: 1 });
  const address = new URLSearchParams({ gallery: 'bill', user: JSON.stringify(data) });
  if (common) address.set('common', JSON.stringify(common));
  if (customer) address.set('customer', JSON.stringify(customer));
  await page.goto(`/?${address}`);
  await page.getByRole('button', { name: '选货' }).click({ timeout: 60_000 });
}
